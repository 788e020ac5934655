/*
 * Checks which response bodies the two type guards accept and reject.
 */
import { expect, it } from 'vitest'
import { isClientErrorBody, isMarkReadResponse } from './response-bodies'

// The rejected times fail at different checks: without seconds the pattern doesn't match, month 13
// matches it but can't be parsed, and undefined isn't a string.
it.each([
  ['2026-03-09T14:05:00Z', true],
  ['2026-03-09T14:05:00.123456+05:45', true],
  ['2026-03-09T14:05Z', false],
  ['2026-13-09T14:05:00Z', false],
  [undefined, false],
])('accepts the read time %s: %s', (read_at, expected) => {
  expect(isMarkReadResponse({ message: 'Done', read_at })).toBe(expected)
})

it('recognizes the body of a client error', () => {
  const bodies = [
    { type: 'client_error', errors: [] },
    { type: 'other' },
    ['client_error'],
    null,
    'client_error',
  ]
  expect(bodies.map(isClientErrorBody)).toEqual([true, false, false, false, false])
})
