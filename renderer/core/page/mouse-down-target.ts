import { useEffect, useState } from 'react'

/** Returns the `mousedown` event while a mouse button is pressed anywhere in the window. */
export function useMouseDownTarget(): MouseEvent | undefined {
  const [press, setPress] = useState<MouseEvent>()
  useEffect(() => {
    const begin = (event: MouseEvent) => setPress(event)
    const end = () => setPress(undefined)
    window.addEventListener('mousedown', begin, true)
    window.addEventListener('mouseup', end, true)
    return () => {
      window.removeEventListener('mousedown', begin, true)
      window.removeEventListener('mouseup', end, true)
    }
  }, [])
  return press
}
