import { expect, it } from 'vitest'
import { allMessagesToShell } from './all-messages'
import { readMessageValues } from './message'
import { sharedVariables } from './shared-variables'

const caller = { name: 'Ann', number: '204' }

it.each([
  ['change-popup-dimensions', [{ width: 417, height: 80 }], true],
  ['change-popup-dimensions', [{ width: 417, height: 0 }], false],
  ['change-popup-dimensions', [undefined], false],
  ['popup-answer-call', [], true],
  ['popup-answer-call', [7], false],
  ['popup-answer-call-with-park', ['5901', 'a'], true],
  ['popup-dismiss-call', [], false],
  ['popup-dismiss-call', [''], false],
  ['set-popup-position', ['topLeft'], true],
  ['set-popup-position', ['nowhere'], false],
  ['focus-main-window', [], true],
  ['focus-main-window', ['open-messages', { threadId: 4 }], true],
  ['focus-main-window', ['end-all-softphone-calls'], false],
  ['required-update-alert', [{ title: 'x'.repeat(300), body: 'Now' }], true],
  ['required-update-alert', [{ title: 'x'.repeat(301), body: 'Now' }], false],
  ['required-update-alert', [{ title: '  ', body: 'Now' }], false],
  ['yealink-web-call-hold-changed', [true, 0, caller], true],
  ['yealink-web-call-hold-changed', [true, -1, caller], false],
  ['yealink-web-incoming-call', [5, { name: 'Ann' }], false],
] as const)('validates %s with %j: %s', (name, values, isValid) => {
  expect(readMessageValues(allMessagesToShell[name], [...values]) !== undefined).toBe(isValid)
})

it('drops surplus values', () => {
  expect(readMessageValues(allMessagesToShell['open-external-url'], ['https://a.example', 'more'])).toEqual([
    'https://a.example',
  ])
})

it('accepts only a list of valid calls as CallList', () => {
  const call = { callUuid: 'a', status: 'RINGING', direction: 'inbound', callSource: 'softphone' }
  const { CallList } = sharedVariables
  expect([[], [call], [{ ...call, status: 1 }], [null], {}, null].map(CallList)).toEqual([
    true,
    true,
    false,
    false,
    false,
    false,
  ])
})
