// Whose key press is it? Shortcuts and dialogs leave a key to the control that has it.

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

/** The press belongs to an open list, menu or combobox; not to one that always stands on the page (`data-inline`). */
export function isInOpenPopup({ target }: Pick<Event, 'target'>): boolean {
  const popup = target instanceof Element ? target.closest(OPEN_POPUP) : null
  return popup !== null && popup.closest('[data-inline]') === null
}

/** The press edits a text or chooses in a native list. */
export function isEditableTarget({ target }: Pick<Event, 'target'>): boolean {
  if (!(target instanceof Element)) return false
  if (target instanceof HTMLInputElement) return !BUTTON_LIKE_INPUTS.includes(target.type)
  if (target.matches('textarea, select')) return true
  const region = target.closest('[contenteditable]')
  return region !== null && region.getAttribute('contenteditable') !== 'false'
}

const DIALOG = ':is([role="dialog"], [role="alertdialog"])'

/** The user is in a dialog, menu or list, where the focus must stay while the page below changes. */
export function isInDialogOrPopup(element: Element | null): boolean {
  return element?.closest(DIALOG) != null || isInOpenPopup({ target: element })
}

const OPEN_LAYERS = [
  '[role="dialog"][data-state="open"]',
  '[role="alertdialog"][data-state="open"]',
  '[data-scope="tooltip"][data-part="content"][data-state="open"]',
].join()

/**
 * An Escape that nothing else takes: the filter with which a side panel closes itself. What surrounds the panel, a
 * dialog too, is not counted.
 */
export function isPlainEscape(event: KeyboardEvent, surroundings?: Element | null): boolean {
  const isAbove = (layer: Element) => !surroundings || !layer.contains(surroundings)
  return (
    event.key === 'Escape' &&
    !event.defaultPrevented &&
    !isInOpenPopup(event) &&
    !isEditableTarget(event) &&
    ![...document.querySelectorAll(OPEN_LAYERS)].some(isAbove)
  )
}
