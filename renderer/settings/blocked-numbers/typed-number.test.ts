import { expect, it } from 'vitest'
import { formatPastedPhoneNumber, formatTypedPhoneNumber } from './format-typed-number'

/** Types one character after the other, and returns the text of the field. "⌫" deletes the last character. */
const type = (keys: string) =>
  [...keys].reduce(
    (text, key) => formatTypedPhoneNumber(text, key === '⌫' ? text.slice(0, -1) : text + key),
    '',
  )

it.each([
  ['2025550147', '(202) 555-0147'],
  ['2025550147⌫⌫⌫⌫', '(202) 555-'],
  ['202)555-', '202555'],
  ['+442079460958', '+44 20 7946 0958'],
])('formats %s as %s while it is typed', (keys, formatted) => {
  expect(type(keys)).toBe(formatted)
})

it.each([
  ['+44 20 7946 0958', '+44 20 7946 0958'],
  ['tel:+1-202-555-0147', '(202) 555-0147'],
  // A British number as it is dialed in the United States.
  ['011 44 20 7946 0958', '+44 20 7946 0958'],
])('formats the pasted text %o as %o', (text, formatted) => {
  expect(formatPastedPhoneNumber(text)).toBe(formatted)
})
