/** Elements that react to clicks. */
const CONTROL = 'a, button, input, select, textarea, label, summary, [role], [tabindex]'

/** Ignores the second click of a double click, which would undo the first one. For `onClickCapture`. */
export function stopSecondClickPropagation(event: Pick<MouseEvent, 'detail' | 'stopPropagation'>): void {
  if (event.detail > 1) event.stopPropagation()
}

/**
 * Makes the page ignore the second click of a double click on something else than the first one. The first click has then
 * changed what is under the pointer: for example, a dialog has opened, or the next item of a list has moved up.
 * Returns a function that ends this.
 */
export function ignoreMisplacedSecondClicks(): () => void {
  let firstControl: Element | undefined
  const handleClick = (event: MouseEvent) => {
    const control = event.target instanceof Element ? getControl(event.target) : undefined
    if (event.detail === 1) firstControl = control
    if (event.detail <= 1 || control === firstControl) return
    event.preventDefault()
    event.stopPropagation()
  }
  document.addEventListener('click', handleClick, { capture: true })
  return () => document.removeEventListener('click', handleClick, { capture: true })
}

function getControl(target: Element): Element {
  const control = target.closest(CONTROL) ?? target
  // The browser clicks the field of a label too.
  return (control instanceof HTMLLabelElement && control.control) || control
}
