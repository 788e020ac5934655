// Which key presses belong to the keypad on the page, wherever the focus is.

/** On a text field that shows what the keypad dials: both take the same keys. */
export const KEYPAD_INPUT_ATTRIBUTE = 'data-keypad-input'

/** On the content of a dialog that has no use for digits: somebody on the line goes on typing them for a machine. */
export const LEAVES_DIGITS_ATTRIBUTE = 'data-leaves-digits'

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

/** It has keys of its own. */
export function isInsideInteractiveWidget(element: Element | null): boolean {
  return Boolean(element?.closest(WIDGET_SELECTOR))
}

/** `isInCall`: the keypad sends digits to whoever is on the line. */
export function isKeypadBlockedTarget(
  target: EventTarget | null,
  keypad: Element,
  isInCall = false,
): boolean {
  if (!(target instanceof Element)) return false
  if (isEditableElement(target)) return !target.hasAttribute(KEYPAD_INPUT_ATTRIBUTE)
  const widget = target.closest(WIDGET_SELECTOR)
  return widget !== null && !widget.contains(keypad) && !(isInCall && leavesDigits(widget))
}

export function leavesDigits(dialog: Element): boolean {
  return dialog.querySelector(`[${LEAVES_DIGITS_ATTRIBUTE}]`) !== null
}

/** No control has the focus: at most the page itself, or a part of it around `target`. */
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
