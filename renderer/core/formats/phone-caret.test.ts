import { expect, it } from 'vitest'
import { mapCaretAfterFormatting } from './phone-caret'

it.each([
  ['the number gains signs', '5551|234567', '(555) 1|23-4567'],
  ['the number loses them', '(555) |12', '555|12'],
  ['the caret is in front', '|555', '|555'],
  ['the country code goes', '15551|234567', '(555) 1|23-4567'],
  ['everything goes', 'a|', '|'],
  ['the caret is at the end', '5551234567|', '(555) 123-4567|'],
])('stays behind the same digit when %s', (_case, typed, shown) => {
  const caret = mapCaretAfterFormatting(typed.replace('|', ''), typed.indexOf('|'), shown.replace('|', ''))
  expect(caret).toBe(shown.indexOf('|'))
})
