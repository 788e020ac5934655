import { expect, it } from 'vitest'
import { parseCopiedPhoneNumber } from './copied-number'

it.each([
  [' (555) 123-4567\n', '(555) 123-4567'],
  ['5551234567', '5551234567'],
  ['+1 555.123.4567', '+1 555.123.4567'],
  ['tel:5551234567', '5551234567'],
  ['tel://5551234567', undefined],
  ['123-4567', undefined],
  ['+44 20 7946 0958', undefined],
  ['call 5551234567', undefined],
])('reads %j as the phone number %s', (text, number) => {
  expect(parseCopiedPhoneNumber(text)).toBe(number)
})
