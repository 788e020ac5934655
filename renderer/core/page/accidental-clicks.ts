/** Elements that react to clicks. */
const CONTROL = 'a, button, input, select, textarea, label, summary, [role], [tabindex]'

/** Marks an element that ignores clicks for a moment. Its container gets them instead. */
export const IGNORES_CLICKS_ATTRIBUTE = 'data-ignores-clicks'

/** Ignores the second click of a double click, which would undo the first one. For `onClickCapture`. */
export function stopSecondClickPropagation(event: Pick<MouseEvent, 'detail' | 'stopPropagation'>): void {
  if (event.detail > 1) event.stopPropagation()
}

/**
 * Makes the page ignore clicks that the user doesn't intend. Returns a function that ends this.
 *
 * - The second click of a double click on something else than the first one: the first click has changed what is under
 *   the pointer. For example, a dialog has opened, or the next item of a list has moved up.
 * - The further clicks of an Enter key that is held down: the first one has moved the focus. For example, it would also
 *   press "Delete" in the question whether to delete.
 */
export function ignoreAccidentalClicks(): () => void {
  let previousControl: Element | undefined
  const handleClick = (event: MouseEvent) => {
    if (event.detail === 0 || !(event.target instanceof Element)) return
    const control = getControl(event.target)
    const isMisplaced = event.detail > 1 && previousControl !== undefined && control !== previousControl
    // Impatient users click again on a button that has ignored the first click.
    const isIgnored = !isMisplaced && control.querySelector(`[${IGNORES_CLICKS_ATTRIBUTE}]`) !== null
    previousControl = isIgnored ? undefined : control
    if (!isMisplaced) return
    event.preventDefault()
    event.stopPropagation()
  }
  // On a Mac, the first click on an inactive window only activates it. The second one is the first that the page gets.
  const handleFocus = () => {
    previousControl = undefined
  }
  const ignoreRepeatedEnter = (event: KeyboardEvent) => {
    const isOnButton = event.target instanceof Element && event.target.closest('a, button, summary') !== null
    if (event.repeat && event.key === 'Enter' && isOnButton) event.preventDefault()
  }
  const listeners = new AbortController()
  document.addEventListener('click', handleClick, { capture: true, signal: listeners.signal })
  document.addEventListener('keydown', ignoreRepeatedEnter, { signal: listeners.signal })
  window.addEventListener('focus', handleFocus, { signal: listeners.signal })
  return () => listeners.abort()
}

function getControl(target: Element): Element {
  const control = target.closest(CONTROL) ?? target
  // The browser clicks the field of a label too.
  return (control instanceof HTMLLabelElement && control.control) || control
}
