import { expect, it } from 'vitest'
import { formatLogFields } from './log-fields'

it.each([
  [
    'numbers and answers',
    { pbxId: 7, activeCallExists: false, problem: null },
    'pbxId=7 activeCallExists=false problem=null',
  ],
  ['no key that is not listed', { patient: 'José', status: 200 }, 'status=200'],
  ['nothing that has no short form', { pbxId: Number.NaN, status: {}, problem: undefined }, ''],
  ['an empty text', { problem: '' }, 'problem=""'],
  [
    'a phone number in an id, but in no other text',
    { extensionId: '2125551234', problem: '2125551234' },
    'extensionId=2125551234 problem="[digits]"',
  ],
  ['the beginning of a long text', { problem: 'x'.repeat(250) }, `problem="${'x'.repeat(200)}…"`],
  ['an error among the data', { error: new RangeError('off') }, 'error="RangeError: off"'],
])('ships %s', (_what, data, fields) => {
  expect(formatLogFields(data)).toBe(fields)
})

it('ships the error of the call before one among its data', () => {
  expect(formatLogFields({ error: new Error('other') }, new TypeError('call 212 555 1234'))).toBe(
    'error="TypeError: call [digits]"',
  )
})
