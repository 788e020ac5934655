/*
 * Compares the text that `formatLogFields` builds from log data with exact strings: which keys
 * pass, how values are masked, cut and quoted, and which error wins.
 */
import { expect, it } from 'vitest'
import { formatLogFields } from './log-fields'

// The brackets of `[digits]`, the `…` of a cut text and an empty text all fail the pattern for
// bare values, so they bring quotes.
it.each([
  [
    'numbers, booleans and null',
    { pbxId: 7, activeCallExists: false, problem: null },
    'pbxId=7 activeCallExists=false problem=null',
  ],
  ['only listed keys', { patient: 'José', status: 200 }, 'status=200'],
  ['no objects and invalid numbers', { pbxId: Number.NaN, status: {}, problem: undefined }, ''],
  ['an empty text', { problem: '' }, 'problem=""'],
  [
    'a phone number in an id, but in no other text',
    { extensionId: '2125551234', problem: '2125551234' },
    'extensionId=2125551234 problem="[digits]"',
  ],
  ['the start of a long text', { problem: 'x'.repeat(250) }, `problem="${'x'.repeat(200)}…"`],
  ['an error in the data', { error: new RangeError('off') }, 'error="RangeError: off"'],
])('sends %s', (_what, data, fields) => {
  expect(formatLogFields(data)).toBe(fields)
})

// `data.error` counts only if the argument is no `Error`.
it('prefers the error argument to an error in the data', () => {
  expect(formatLogFields({ error: new Error('other') }, new TypeError('call 212 555 1234'))).toBe(
    'error="TypeError: call [digits]"',
  )
})
