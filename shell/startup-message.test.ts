/*
 * Tests which entry of a feed is selected for version 1.1.4 at a fixed time, and what is returned
 * for an unknown type or an empty feed.
 */
import { expect, it } from 'vitest'
import { selectStartupMessage } from './startup-message'

const NOW = Date.parse('2030-06-15T12:00:00Z')
const entry = {
  versions: ['1.1.4'],
  type: 'warning',
  title: 'Note',
  message: 'Read this',
  buttons: [{ text: 'OK' }],
}

// A date without a time means midnight UTC, so a message that starts on 2030-06-15 is already
// current at noon.
it.each([
  ['for another version', { versions: ['1.1.5', 'v1.1.4'] }, false],
  ['for no version', { versions: undefined }, false],
  ['that has expired', { endDate: '2030-06-14' }, false],
  ['that starts later', { startDate: '2030-06-16' }, false],
  ['that is current', { startDate: '2030-06-15', endDate: '2030-06-16' }, true],
  ['with invalid dates', { startDate: 'soon', endDate: 'never' }, true],
])('selects a message %s only if it applies', (_what, changes, isSelected) => {
  const { versions, ...rest } = { ...entry, ...changes }
  // The last entry applies in each case, so a rejected second entry yields "Next" instead of null.
  const feed = [null, versions ? { ...rest, versions } : rest, { ...entry, title: 'Next' }]
  expect(selectStartupMessage(feed, '1.1.4', NOW)?.title).toBe(isSelected ? 'Note' : 'Next')
})

it('shows a message of an unknown type as information', () => {
  expect(selectStartupMessage([{ ...entry, type: 'party' }], '1.1.4', NOW)?.type).toBe('info')
  expect(selectStartupMessage([], '1.1.4', NOW)).toBeNull()
})
