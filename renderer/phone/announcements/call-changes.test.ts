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
  announcements: string[]
  isHidden?: boolean
  announcesUnanswered?: boolean
}

it.each<[string, Change]>([
  ['an incoming call', { to: ringing, announcements: ['Incoming call from Lena Berg, (555) 123-4567'] }],
  [
    'an incoming call without a name',
    { to: { ...ringing, name: '' }, announcements: ['Incoming call from Unknown Caller, (555) 123-4567'] },
  ],
  [
    'an incoming call whose name is the number',
    { to: { ...ringing, name: '(555) 123-4567' }, announcements: ['Incoming call from (555) 123-4567'] },
  ],
  [
    'an intercom call',
    { to: { ...ringing, isPageOrIntercom: true }, announcements: ['Incoming call from Page/Intercom'] },
  ],
  ['an outbound call', { to: { ...ringing, direction: 'outbound' }, announcements: [] }],
  ['an answered call', { from: ringing, to: talking, announcements: ['Connected'] }],
  [
    'two changes at once',
    { from: talking, to: { ...talking, isOnHold: true, isMuted: true }, announcements: ['On hold', 'Muted'] },
  ],
  ['an ended call', { from: talking, to: { ...talking, status: 'ENDED' }, announcements: ['Call ended'] }],
  ['the removal of an ended call', { from: { ...talking, status: 'ENDED' }, announcements: [] }],
  ['the removal of a connected call', { from: talking, announcements: ['Call ended'] }],
  ['the removal of a transferred call', { from: { ...talking, isTransferred: true }, announcements: [] }],
  ['the removal of an unanswered call', { from: ringing, announcements: ['Call ended'] }],
  [
    'the removal of a call that a colleague answered',
    { from: ringing, announcements: [], announcesUnanswered: false },
  ],
  ['a hidden call', { from: talking, to: talking, announcements: [], isHidden: true }],
])(
  'returns the right announcements for %s',
  (_case, { from, to, announcements, isHidden = false, announcesUnanswered = true }) => {
    const before = createCallListSnapshot(from ? [from] : [], () => true)
    const after = createCallListSnapshot(to ? [to] : [], () => !isHidden)
    expect(getCallChangeAnnouncements(before, after, announcesUnanswered, appI18n.t)).toEqual(announcements)
  },
)
