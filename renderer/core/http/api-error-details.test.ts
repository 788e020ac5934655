/*
 * Checks how failed responses become messages for form fields and a text for a toast. Each body in
 * the table is read twice, once grouped by field and once as a single text, so both results must
 * agree on which messages count.
 */
import { expect, it } from 'vitest'
import { formatApiError, groupErrorsByField, readApiErrorDetails } from './api-error-details'

const createFailure = (data: unknown, status = 400) => ({ ok: false, status, problem: 'CLIENT_ERROR', data })

// The key '' holds the general messages, which come first in the toast and have no label.
// Sentences are joined with blanks, short words with commas. A general message that repeats one of
// a field is dropped: "Already in use" remains only under `number`.
it.each<[form: string, body: unknown, byField: Record<string, string>, toast: string]>([
  ['a text', ' Not today. ', { '': 'Not today.' }, 'Not today.'],
  [
    'a list of texts',
    ['Provisioning is paused.'],
    { '': 'Provisioning is paused.' },
    'Provisioning is paused.',
  ],
  [
    'parameters, of which one has no name',
    {
      code: 'invalid',
      message: 'Check the form.',
      parameters: [{ name: 'email', message: 'Invalid' }, { message: 'Bad' }, 7],
    },
    { '': 'Check the form.', email: 'Invalid', field: 'Bad' },
    'Check the form.\nemail: Invalid\nfield: Bad',
  ],
  [
    'a general reason after those of the fields',
    { number: ['Already in use'], detail: 'This office has reached its limit.' },
    { '': 'This office has reached its limit.', number: 'Already in use' },
    'This office has reached its limit.\nnumber: Already in use',
  ],
  [
    'several messages for one field',
    { number: ['taken', 'reserved', ''], pin: ['Too short.', 'Too common.'], status: 'x' },
    { number: 'taken, reserved', pin: 'Too short. Too common.' },
    'number: taken, reserved\npin: Too short. Too common.',
  ],
  [
    'repeated messages',
    { message: 'Already in use', detail: 'Bad', errors: ['Bad'], number: ['Already in use'] },
    { '': 'Bad', number: 'Already in use' },
    'Bad\nnumber: Already in use',
  ],
  [
    'a list of details',
    { errors: [{ detail: ' Taken ', id: 'a1' }, { detail: 'Too short!' }, { detail: '' }, {}] },
    { '': 'Taken. Too short.' },
    'Taken. Too short.',
  ],
  [
    'messages inside records',
    { buttons: [{}, { extension: ['Unknown'] }, { extension: 'Unknown' }], user: { email: ['Invalid'] } },
    { buttons: 'extension: Unknown', user: 'email: Invalid' },
    'buttons: extension: Unknown\nuser: email: Invalid',
  ],
  [
    'a list with a record for each changed device',
    [{}, { transport: ['Invalid'] }, { transport: ['Invalid'] }],
    { transport: 'Invalid' },
    'transport: Invalid',
  ],
  [
    'a reason beside data',
    { detail: 'It is still in use.', links: { Main: '/switchboards/7' }, lines: [{ id: 3, name: 'Desk' }] },
    { '': 'It is still in use.' },
    'It is still in use.',
  ],
  ['nothing', null, {}, ''],
  ['an endless text', 'x'.repeat(800), { '': 'x'.repeat(800) }, `${'x'.repeat(499)}…`],
])('reads %s', (_form, body, byField, toast) => {
  const failure = createFailure(body)
  const details = readApiErrorDetails(failure)
  expect(details.status).toBe(400)
  expect(groupErrorsByField(details)).toEqual(byField)
  // The toast is limited to 500 characters: of 800, it keeps 499 and adds an ellipsis. The
  // messages by field stay complete.
  expect(formatApiError(failure)).toBe(toast)
})

// The status survives even if no message is fit to show. "KeyError" is left out although it is in
// `message`, where a response with status 400 would have its reason. A thrown error has no
// response, so its status is 0.
it.each([
  ['the page of a proxy', createFailure('<html><h1>Request Entity Too Large</h1></html>', 413), 413],
  ['a failing service', createFailure({ message: 'KeyError' }, 500), 500],
  ['a fault of the program', new TypeError('x'), 0],
])('finds no reason in %s', (_failure, failure, status) => {
  expect(readApiErrorDetails(failure)).toEqual({ status, messages: [] })
})
