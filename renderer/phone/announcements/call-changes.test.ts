import { expect, it } from 'vitest'
import { appI18n } from '@/core/texts/app-i18n'
import type { PhoneCall } from '../../../bridge/calls'
import { createCallListSnapshot, getCallChangeAnnouncements } from './call-changes'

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
  ['an incoming call', { to: ringing, says: ['Incoming call from Lena Berg, (555) 123-4567'] }],
  [
    'an incoming call without a name',
    { to: { ...ringing, name: '' }, says: ['Incoming call from Unknown Caller, (555) 123-4567'] },
  ],
  [
    'an incoming call whose name is the number',
    { to: { ...ringing, name: '(555) 123-4567' }, says: ['Incoming call from (555) 123-4567'] },
  ],
  [
    'an intercom call',
    { to: { ...ringing, isPageOrIntercom: true }, says: ['Incoming call from Page/Intercom'] },
  ],
  ['an outbound call', { to: { ...ringing, direction: 'outbound' }, says: [] }],
  ['an answered call', { from: ringing, to: talking, says: ['Connected'] }],
  [
    'two changes at once',
    { from: talking, to: { ...talking, isOnHold: true, isMuted: true }, says: ['On hold', 'Muted'] },
  ],
  ['an ended call', { from: talking, to: { ...talking, status: 'ENDED' }, says: ['Call ended'] }],
  ['the removal of an ended call', { from: { ...talking, status: 'ENDED' }, says: [] }],
  ['the removal of a connected call', { from: talking, says: ['Call ended'] }],
  ['the removal of a transferred call', { from: { ...talking, isTransferred: true }, says: [] }],
  ['the removal of an unanswered call', { from: ringing, says: ['Call ended'] }],
  ['the removal of a call that a colleague answered', { from: ringing, says: [], tellsUnanswered: false }],
  ['a hidden call', { from: talking, to: talking, says: [], isHidden: true }],
])(
  'returns the right announcements for %s',
  (_case, { from, to, says, isHidden = false, tellsUnanswered = true }) => {
    const before = createCallListSnapshot(from ? [from] : [], () => true)
    const after = createCallListSnapshot(to ? [to] : [], () => !isHidden)
    expect(getCallChangeAnnouncements(before, after, tellsUnanswered, appI18n.t)).toEqual(says)
  },
)
