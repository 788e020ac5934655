import { expect, it } from 'vitest'
import { chooseStartupMessage } from './startup-message'

const NOW = Date.parse('2030-06-15T12:00:00Z')
const entry = {
  versions: ['1.1.4'],
  type: 'warning',
  title: 'Note',
  message: 'Read this',
  buttons: [{ text: 'OK' }],
}

it.each([
  ['for another version', { versions: ['1.1.5', 'v1.1.4'] }, false],
  ['for no version', { versions: undefined }, false],
  ['that has passed', { endDate: '2030-06-14' }, false],
  ['that is yet to come', { startDate: '2030-06-16' }, false],
  ['of today', { startDate: '2030-06-15', endDate: '2030-06-16' }, true],
  ['with dates that are none', { startDate: 'soon', endDate: 'never' }, true],
])('judges a message %s', (_what, changes, isChosen) => {
  const { versions, ...rest } = { ...entry, ...changes }
  const feed = [null, versions ? { ...rest, versions } : rest, { ...entry, title: 'Next' }]
  expect(chooseStartupMessage(feed, '1.1.4', NOW)?.title).toBe(isChosen ? 'Note' : 'Next')
})

it('shows a kind that it does not know as information', () => {
  expect(chooseStartupMessage([{ ...entry, type: 'party' }], '1.1.4', NOW)?.type).toBe('info')
  expect(chooseStartupMessage([], '1.1.4', NOW)).toBeNull()
})
