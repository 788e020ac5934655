import { useEffect, useEffectEvent, useRef } from 'react'

/**
 * The events after which the mouse button counts as released. A drag ends without `mouseup`. A key press means that the
 * release was missed, for example outside of the window.
 */
const RELEASE_EVENTS = ['mouseup', 'dragend', 'keydown'] as const

/**
 * Returns a blur handler that calls `callback`. If the user leaves the field by pressing the mouse, it waits for the
 * release: a button that moved in between would not be clicked. `callback` still runs before the click.
 */
export function useBlurHandlerAfterMouseUp(callback: () => void): () => void {
  const isPressed = useRef(false)
  const isWaiting = useRef(false)
  const handleRelease = useEffectEvent(() => {
    isPressed.current = false
    if (!isWaiting.current) return
    isWaiting.current = false
    callback()
  })
  useEffect(() => {
    const controller = new AbortController()
    const options = { capture: true, signal: controller.signal }
    const handlePress = () => {
      isPressed.current = true
    }
    window.addEventListener('mousedown', handlePress, options)
    for (const type of RELEASE_EVENTS) window.addEventListener(type, () => handleRelease(), options)
    return () => controller.abort()
  }, [])
  return () => {
    if (isPressed.current) isWaiting.current = true
    else callback()
  }
}
