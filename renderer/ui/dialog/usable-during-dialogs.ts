// Call cards and toasts stay usable beside every open dialog, so that the user can put a caller on hold without closing
// a form.
const ATTRIBUTE = 'data-beside-dialogs'
const MARGIN = '--beside-dialogs-width'

/** Marks an element that stays usable during dialogs. It must exist before a dialog opens, but can be empty then. */
export const USABLE_DURING_DIALOGS_ATTRIBUTES = { [ATTRIBUTE]: '' }

export function findElementsUsableDuringDialogs(): HTMLElement[] {
  return [...document.querySelectorAll<HTMLElement>(`[${ATTRIBUTE}]`)]
}

export function isUsableDuringDialogs(target: EventTarget | null): boolean {
  return target instanceof Element && target.closest(`[${ATTRIBUTE}]`) !== null
}

/** Makes dialogs leave space for an element at the start edge of the window. Returns a function that stops this. */
export function reserveDialogMargin(element: HTMLElement): () => void {
  const { style } = document.documentElement
  const observer = new ResizeObserver(() => {
    const { width, right } = element.getBoundingClientRect()
    if (width > 0) style.setProperty(MARGIN, `${right}px`)
    else style.removeProperty(MARGIN)
  })
  observer.observe(element)
  return () => {
    observer.disconnect()
    style.removeProperty(MARGIN)
  }
}
