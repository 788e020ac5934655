/*
 * Checks which presence results from the state text of a dialog, with upper case, unknown words, a
 * missing dialog and malformed XML among the cases.
 */
import { expect, it } from 'vitest'
import { parseDialogPresence } from './presence'

/**
 * Without arguments, this returns a well-formed document that has no dialog.
 */
function info(...states: string[]): string {
  const dialogs = states.map(state => `<dialog id="d"><state>${state}</state></dialog>`).join('')
  return `<?xml version="1.0"?><dialog-info xmlns="urn:ietf:params:xml:ns:dialog-info">${dialogs}</dialog-info>`
}

it.each([
  [info('Confirmed'), 'unavailable'],
  [info('trying'), 'connecting'],
  [info('early'), 'connecting'],
  [info('terminated', 'confirmed'), 'available'],
  [info('on fire'), 'unknown'],
  [info(''), 'unknown'],
  [info(), 'unknown'],
  ['<dialog-info><state>confirmed</state>', 'unknown'],
  ['', 'unknown'],
])('reads %s as %s', (body, presence) => {
  expect(parseDialogPresence(body)).toBe(presence)
})
