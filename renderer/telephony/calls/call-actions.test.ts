import { expect, it } from 'vitest'
import type { PhoneCall } from '../../../bridge/calls'
import { getCallActions } from './call-actions'

const STATES = {
  ringing: { status: 'RINGING' },
  dialing: { status: 'RINGING', direction: 'outbound' },
  retrieving: { status: 'CONNECTING', direction: 'outbound', isUnparked: true },
  talking: {},
  held: { isOnHold: true },
  /** In a conference. */
  merged: {},
  mergedHeld: { isOnHold: true },
  atDesk: { callSource: 'deskphone' },
  ending: { status: 'ENDING_CALL' },
} satisfies Record<string, Partial<PhoneCall>>

it.each<[state: keyof typeof STATES, others: (keyof typeof STATES)[], actions: string]>([
  ['ringing', [], 'accept reject'],
  ['ringing', ['ringing'], 'accept reject'],
  ['ringing', ['atDesk', 'ending'], 'accept reject'],
  ['ringing', ['held'], 'accept holdAndAccept parkAndAccept reject'],
  ['ringing', ['held', 'held'], 'accept holdAndAccept reject'],
  ['ringing', ['mergedHeld', 'mergedHeld'], 'accept holdAndAccept reject'],
  ['ringing', ['dialing'], 'endAndAccept reject'],
  ['ringing', ['held', 'dialing'], 'endAndAccept reject'],
  ['ringing', ['talking'], 'endAndAccept holdAndAccept parkAndAccept reject'],
  ['ringing', ['held', 'dialing', 'talking'], 'endAndAccept holdAndAccept parkAndAccept reject'],
  ['ringing', ['merged', 'merged'], 'endAndAccept holdAndAccept reject'],
  // One call of the conference could not be resumed.
  ['ringing', ['merged', 'mergedHeld'], 'endAndAccept holdAndAccept reject'],
  ['dialing', ['talking', 'held'], 'mute end'],
  ['retrieving', [], 'mute end'],
  ['talking', ['ringing', 'held'], 'hold mute transfer end'],
  // The other caller has left the conference.
  ['merged', [], 'hold mute transfer end'],
  ['merged', ['merged', 'ringing'], 'hold mute end'],
  ['held', [], 'resume mute transfer end'],
  ['held', ['ringing', 'atDesk'], 'resume mute transfer end'],
  ['held', ['held'], 'resume mute transfer joinCalls end'],
  ['held', ['held', 'held'], 'resume mute transfer end'],
  ['held', ['dialing', 'held'], 'switch mute end'],
  ['held', ['merged', 'merged'], 'switch mute end'],
  ['held', ['talking', 'held'], 'switch mute joinCalls end'],
  ['mergedHeld', ['mergedHeld', 'ringing'], 'resume mute end'],
  ['mergedHeld', ['mergedHeld', 'talking'], 'switch mute end'],
  ['mergedHeld', ['mergedHeld', 'dialing'], 'switch mute end'],
  ['atDesk', ['talking'], 'dismiss'],
  ['ending', [], ''],
])('decides what a call allows: %s beside %j', (state, others, actions) => {
  const states = [state, ...others]
  const calls = states.map((name, index): PhoneCall => {
    const rest = { number: '1', name: null, startTime: null, isOnHold: false, isMuted: false } as const
    const fields = { status: 'CONNECTED', callSource: 'softphone', direction: 'inbound' } as const
    return { callUuid: `${index}`, ...rest, ...fields, ...STATES[name] }
  })
  const conferenceUuids = states.flatMap((name, index) => (name.startsWith('merged') ? [`${index}`] : []))
  const allowed = calls.slice(0, 1).flatMap(call => getCallActions(call, calls, conferenceUuids))
  expect(allowed.join(' ')).toBe(actions)
})
