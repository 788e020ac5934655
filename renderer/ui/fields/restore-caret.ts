import { mapCaretAfterFormatting } from '@/core/formats/phone-caret'

/** Keeps the caret behind the same digit when a field replaces the typed text with the `formatted` one. */
export function restoreCaretAfterFormatting(input: HTMLInputElement, formatted: string): void {
  const { value, selectionStart } = input
  if (formatted === value || selectionStart === null) return
  const caret = mapCaretAfterFormatting(value, selectionStart, formatted)
  // The browser moves the caret to the end when the field gets the new text, so the caret is set after that.
  queueMicrotask(() => input.value === formatted && input.setSelectionRange(caret, caret))
}
