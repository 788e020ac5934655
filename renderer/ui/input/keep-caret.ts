import { mapCaretAfterFormatting } from '@/core/formats/phone-caret'

/** For a field that rewrites what is typed: once the new text stands there, the caret is behind the same digit. */
export function keepCaret(input: HTMLInputElement, formatted: string): void {
  const { value: text, selectionStart } = input
  if (formatted === text || selectionStart === null) return
  const caret = mapCaretAfterFormatting(text, selectionStart, formatted)
  // Later: the new text throws the caret to the end.
  queueMicrotask(() => input.value === formatted && input.setSelectionRange(caret, caret))
}
