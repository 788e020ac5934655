import { useEffect, useState } from 'react'

/** The press of the mouse that is going on anywhere in the window; nothing once the button is up. */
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
