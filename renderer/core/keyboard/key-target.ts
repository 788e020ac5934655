// Checks which control handles a key press, so that shortcuts and dialogs can ignore it.

const OPEN_POPUP =
  ':is([role="combobox"], [aria-haspopup], input)[aria-expanded="true"], [role="listbox"], [role="menu"]'

const BUTTON_LIKE_INPUTS = [
  'button',
  'checkbox',
  'color',
  'file',
  'hidden',
  'image',
  'radio',
  'range',
  'reset',
  'submit',
]

/**
 * Returns whether the target is in an open list, menu or combobox, except a permanently visible one (`data-inline`).
 */
export function isInOpenPopup({ target }: Pick<Event, 'target'>): boolean {
  const popup = target instanceof Element ? target.closest(OPEN_POPUP) : null
  return popup !== null && popup.closest('[data-inline]') === null
}

/** Returns whether the target is a text field or a native select field. */
export function isEditableTarget({ target }: Pick<Event, 'target'>): boolean {
  if (!(target instanceof Element)) return false
  if (target instanceof HTMLInputElement) return !BUTTON_LIKE_INPUTS.includes(target.type)
  if (target.matches('textarea, select')) return true
  const region = target.closest('[contenteditable]')
  return region !== null && region.getAttribute('contenteditable') !== 'false'
}

const DIALOG = ':is([role="dialog"], [role="alertdialog"])'

/** Returns whether the element is in a dialog, menu or list. The focus must stay there while the page changes. */
export function isInDialogOrMenu(element: Element | null): boolean {
  return element?.closest(DIALOG) != null || isInOpenPopup({ target: element })
}

const OPEN_LAYERS = [
  '[role="dialog"][data-state="open"]',
  '[role="alertdialog"][data-state="open"]',
  '[data-scope="tooltip"][data-part="content"][data-state="open"]',
].join()

/**
 * Returns whether the event is an Escape key press that no other control handles. Side panels use this to close.
 * Dialogs that contain `container` are ignored.
 */
export function isPlainEscape(event: KeyboardEvent, container?: Element | null): boolean {
  const isAbove = (layer: Element) => !container || !layer.contains(container)
  return (
    event.key === 'Escape' &&
    !event.defaultPrevented &&
    !isInOpenPopup(event) &&
    !isEditableTarget(event) &&
    ![...document.querySelectorAll(OPEN_LAYERS)].some(isAbove)
  )
}
