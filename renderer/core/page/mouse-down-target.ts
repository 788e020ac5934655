import { useEffect, useState } from 'react'

/** Returns the `mousedown` event while a mouse button is pressed anywhere in the window. */
export function useMouseDownTarget(): MouseEvent | undefined {
  const [mouseDown, setMouseDown] = useState<MouseEvent>()
  useEffect(() => {
    const handleMouseDown = (event: MouseEvent) => setMouseDown(event)
    const handleMouseUp = () => setMouseDown(undefined)
    window.addEventListener('mousedown', handleMouseDown, true)
    window.addEventListener('mouseup', handleMouseUp, true)
    return () => {
      window.removeEventListener('mousedown', handleMouseDown, true)
      window.removeEventListener('mouseup', handleMouseUp, true)
    }
  }, [])
  return mouseDown
}
