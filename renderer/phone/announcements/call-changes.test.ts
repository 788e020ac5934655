import { expect, it } from 'vitest'
import { appI18n } from '@/core/texts/app-i18n'
import type { PhoneCall } from '../../../bridge/calls'
import { describeCallChanges, takeSnapshot } from './call-changes'

const ringing: PhoneCall = {
  callUuid: 'a',
  status: 'RINGING',
  name: 'Lena Berg',
  number: '5551234567',
  startTime: null,
  isOnHold: false,
  isMuted: false,
  callSource: 'softphone',
  direction: 'inbound',
}
const talking: PhoneCall = { ...ringing, status: 'CONNECTED' }

interface Change {
  from?: PhoneCall
  to?: PhoneCall
  says: string[]
  isHidden?: boolean
  tellsUnanswered?: boolean
}

it.each<[string, Change]>([
  ['a caller', { to: ringing, says: ['Incoming call from Lena Berg, (555) 123-4567'] }],
  [
    'a caller without a name',
    { to: { ...ringing, name: '' }, says: ['Incoming call from Unknown Caller, (555) 123-4567'] },
  ],
  [
    'a name that is the number',
    { to: { ...ringing, name: '(555) 123-4567' }, says: ['Incoming call from (555) 123-4567'] },
  ],
  [
    'an intercom call',
    { to: { ...ringing, isPageOrIntercom: true }, says: ['Incoming call from Page/Intercom'] },
  ],
  ['a call that the user makes', { to: { ...ringing, direction: 'outbound' }, says: [] }],
  ['an answer', { from: ringing, to: talking, says: ['Connected'] }],
  [
    'two changes at once',
    { from: talking, to: { ...talking, isOnHold: true, isMuted: true }, says: ['On hold', 'Muted'] },
  ],
  ['the end', { from: talking, to: { ...talking, status: 'ENDED' }, says: ['Call ended'] }],
  ['an ended call that goes', { from: { ...talking, status: 'ENDED' }, says: [] }],
  ['a call that goes', { from: talking, says: ['Call ended'] }],
  ['a transferred call that goes', { from: { ...talking, isTransferred: true }, says: [] }],
  ['a caller who gives up', { from: ringing, says: ['Call ended'] }],
  ['a caller whom a colleague takes', { from: ringing, says: [], tellsUnanswered: false }],
  ['a call that is hidden', { from: talking, to: talking, says: [], isHidden: true }],
])('tells %s', (_case, { from, to, says, isHidden = false, tellsUnanswered = true }) => {
  const before = takeSnapshot(from ? [from] : [], () => true)
  const after = takeSnapshot(to ? [to] : [], () => !isHidden)
  expect(describeCallChanges(before, after, tellsUnanswered, appI18n.t)).toEqual(says)
})
