// Rules for which key presses the keypad handles, depending on where the focus is.

/** Marks the text field that contains the dialed number. The keypad handles keys pressed in it too. */
export const KEYPAD_INPUT_ATTRIBUTE = 'data-keypad-input'

/**
 * Marks the content of a dialog that doesn't need digits. During a call, the keypad keeps handling them behind the
 * dialog.
 */
export const ALLOWS_KEYPAD_BEHIND_DIALOG_ATTRIBUTE = 'data-leaves-digits'

const WIDGETS = ['menu', 'menubar', 'listbox', 'combobox', 'grid', 'treegrid', 'tree', 'radiogroup', 'dialog']
const WIDGET_SELECTOR = [...WIDGETS, 'alertdialog'].map(role => `[role="${role}"]`).join()

export function isKeypadCharacter(key: string): boolean {
  return /^[\p{Nd}*#+]$/u.test(key)
}

export function isPrintableCharacter(key: string): boolean {
  return [...key].length === 1 && key.trim() !== ''
}

export function hasModifierKey(event: Pick<KeyboardEvent, 'ctrlKey' | 'metaKey' | 'altKey'>): boolean {
  return event.ctrlKey || event.metaKey || event.altKey
}

export function isEditableElement(element: Element | null): boolean {
  return (
    element instanceof HTMLElement &&
    (element.isContentEditable || element.matches('input, textarea, select'))
  )
}

/** Returns whether the element is in a widget that handles keys itself, such as a menu. */
export function isInsideInteractiveWidget(element: Element | null): boolean {
  return Boolean(element?.closest(WIDGET_SELECTOR))
}

/**
 * Returns whether a key press with this target must not reach the keypad. `isInCall` means that the keypad sends
 * digits to the remote party.
 */
export function isKeypadBlockedTarget(
  target: EventTarget | null,
  keypad: Element,
  isInCall = false,
): boolean {
  if (!(target instanceof Element)) return false
  if (isEditableElement(target)) return !target.hasAttribute(KEYPAD_INPUT_ATTRIBUTE)
  const widget = target.closest(WIDGET_SELECTOR)
  return widget !== null && !widget.contains(keypad) && !(isInCall && isKeypadAllowedBehindDialog(widget))
}

/** Returns whether the keypad keeps handling digits behind this dialog during a call. */
export function isKeypadAllowedBehindDialog(dialog: Element): boolean {
  return dialog.querySelector(`[${ALLOWS_KEYPAD_BEHIND_DIALOG_ATTRIBUTE}]`) !== null
}

/** Returns whether no control has the focus, only the page itself or a container around `target`. */
export function isFocusOnPageBody(target?: Element | null): boolean {
  const { activeElement, body } = document
  if (!activeElement || activeElement === body || activeElement.id === 'page-heading') return true
  return (
    Boolean(target) &&
    activeElement !== target &&
    activeElement.getAttribute('tabindex') === '-1' &&
    !isEditableElement(activeElement) &&
    activeElement.contains(target ?? null)
  )
}

const handledByKeypad = new WeakSet<Event>()

export function markKeypadHandled(event: Event): void {
  handledByKeypad.add(event)
}

export function isPreventedElsewhere(event: Event): boolean {
  return event.defaultPrevented && !handledByKeypad.has(event)
}
