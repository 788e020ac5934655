/**
 * Watches whether the user presses a key or a pointer button, or turns to another window. The app must not open anything
 * by itself after that: the next keys would go to the wrong place. Returns a function that ends this and returns whether
 * the user did any of it.
 */
export function watchForUserInput(): () => boolean {
  const controller = new AbortController()
  let hasInput = false
  const handleEvent = (event: Event) => {
    const isHeldKey = event instanceof KeyboardEvent && event.repeat
    const isFocusChangeInside = event.type === 'blur' && event.target !== window
    if (!isHeldKey && !isFocusChangeInside) hasInput = true
  }
  for (const type of ['keydown', 'pointerdown', 'blur']) {
    // In the capture phase, controls can't stop the event.
    window.addEventListener(type, handleEvent, { capture: true, signal: controller.signal })
  }
  return () => {
    controller.abort()
    return hasInput
  }
}
