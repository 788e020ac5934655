/*
 * Tries ids at the edges of the pattern: the first digit can't be 0, one digit is too few, 16 are
 * too many, and no text may precede the prefix.
 */
import { expect, it } from 'vitest'
import { isClickToCallId } from './click-to-call'

it.each([
  ['C2C-15550100199', true],
  ['C2C-+442079460958', true],
  ['C2C-+05550100199', false],
  ['C2C-1', false],
  ['C2C-1234567890123456', false],
  ['Anna C2C-15550100199', false],
])('recognizes %s as a click-to-call id: %s', (text, expected) => {
  expect(isClickToCallId(text)).toBe(expected)
})
