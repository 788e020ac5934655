/*
 * Checks where the caret lands once a typed number has been reformatted. A bar marks the caret in
 * both texts and is removed before the call, so its index is the caret position.
 */
import { expect, it } from 'vitest'
import { mapCaretAfterFormatting } from './phone-caret'

// In the exit code case, `011` gives way to the plus, and the caret stays after `52818`.
it.each([
  ['punctuation is added', '5551|234567', '(555) 1|23-4567'],
  ['punctuation is removed', '(555) |12', '555|12'],
  ['the caret is at the start', '|555', '|555'],
  ['the country code is removed', '15551|234567', '(555) 1|23-4567'],
  ['a plus replaces the exit code', '01152818|3456789', '+52 81 8|345 6789'],
  ['the whole text is removed', 'a|', '|'],
  ['the caret is at the end', '5551234567|', '(555) 123-4567|'],
])('keeps the caret after the same digit when %s', (_case, typed, formatted) => {
  const caret = mapCaretAfterFormatting(
    typed.replace('|', ''),
    typed.indexOf('|'),
    formatted.replace('|', ''),
  )
  expect(caret).toBe(formatted.indexOf('|'))
})
