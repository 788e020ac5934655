/*
 * Runs calls through a PBX with test phones and checks both the signaling and the audio. Phones
 * register under a user name, some with a tone of their own, and then call extension, group or
 * room numbers. SIP statuses and session states show how a call was routed, while the frequencies
 * heard in a session show whose audio reaches it. Changes that arrive with a delay are awaited
 * with `until`.
 */
import { SessionState } from 'sip.js'
import { describe, expect, it } from 'vitest'
import extensionSettings from '../records/extension-settings'
import { DENTAL_PBX_ID } from '../seed'
import { HOLD_HERTZ } from './conversation'
import {
  establishTestCall,
  hasSessionEnded,
  hearsFrequency,
  hold,
  startPbxForEachTest,
  until,
} from './test-phone'

const { getService, register } = startPbxForEachTest()

/**
 * Anna sends 500 Hz and Jose 800 Hz, so a heard frequency identifies the speaker.
 */
const registerAnnaAndJose = () => Promise.all([register('anna', 500), register('jose', 800)])

describe('a call between two users', () => {
  it.each(['the caller', 'the callee'])('lasts until %s hangs up', async who => {
    const [anna, jose] = await registerAnnaAndJose()
    const [session, invitation] = await establishTestCall(anna, '1002', jose)
    expect(invitation.remoteIdentity).toMatchObject({ displayName: 'Anna Peeters', uri: { user: '1001' } })
    // Nobody may hear their own tone: `relayAudio` skips the speaker.
    expect([hearsFrequency(session, 500), hearsFrequency(invitation, 800)]).toEqual([false, false])
    await (who === 'the caller' ? session : invitation).bye()
    // An answered call's conversation has no tone, so `hangUpLast` disconnects whoever remains.
    await until(() => hasSessionEnded(session) && hasSessionEnded(invitation))
  })

  it('ends when one of the apps disappears without hanging up', async () => {
    const [anna, jose] = await registerAnnaAndJose()
    const [, invitation] = await establishTestCall(anna, '1002', jose)
    await anna.stop()
    await until(() => hasSessionEnded(invitation))
  })

  it('plays a tone during hold, and reconnects the audio after that', async () => {
    const [anna, jose] = await registerAnnaAndJose()
    const [session, invitation] = await establishTestCall(anna, '1002', jose)
    expect(await hold(session, 'sendonly')).toBe(200)
    // While Anna holds, Jose has no speakers left, so `sendMixedAudio` answers his packets with
    // the hold tone.
    await until(() => hearsFrequency(invitation, HOLD_HERTZ) && !hearsFrequency(invitation, 500))
    expect(await hold(session, 'sendrecv')).toBe(200)
    await until(() => hearsFrequency(invitation, 500) && hearsFrequency(session, 800))

    getService().pbx.faults.respondWith('re-INVITE', 488, { extension: '1001' })
    expect(await hold(session, 'sendonly')).toBe(488)
    // A rejected hold must leave the audio as it was.
    expect(hearsFrequency(invitation, 500)).toBe(true)
  })

  it('survives an interruption of the network', async () => {
    const [anna, jose] = await registerAnnaAndJose()
    const [session, invitation] = await establishTestCall(anna, '1002', jose)
    const resume = getService().pbx.pause()
    await until(() => !hearsFrequency(session, 800) && !hearsFrequency(invitation, 500))
    const answer = anna.transfer(session, '1003')
    resume()
    // No phone is registered for 1003, so `find` throws before the transfer is accepted, and the
    // conversation stays intact.
    expect(await answer).toBe(480)
    await until(() => hearsFrequency(session, 800) && hearsFrequency(invitation, 500))
  })
})

it('rings all members of a group until one of them answers or the caller hangs up', async () => {
  const [anna, ...others] = await Promise.all(['anna', 'jose', 'jose', 'mia'].map(name => register(name)))
  // The state is undefined until a phone has received that invitation, so the checks below also
  // wait for its arrival.
  const states = (call: number) => others.map(phone => phone.invitations[call]?.state)
  const first = anna?.call('200')
  await until(() => states(0).every(state => state === SessionState.Initial))
  await first?.session.cancel()
  expect(await first?.status).toBe(487)
  await until(() => states(0).every(state => state === SessionState.Terminated))

  const second = anna?.call('200')
  await until(() => states(1).every(state => state === SessionState.Initial))
  await others[2]?.pickUp()
  expect(await second?.status).toBe(200)
  const { Established, Terminated } = SessionState
  // Mia is the third phone. Her answer aborts the ringing of both of Jose's. Joined strings are
  // compared because `===` on arrays compares identity.
  await until(() => states(1).join() === [Terminated, Terminated, Established].join())
})

it('rings only the selected members of a group, and no inactive extension', async () => {
  const [anna, jose, mia] = await Promise.all([register('anna'), register('jose'), register('mia')])
  const { findByNumber } = getService().get(extensionSettings)
  findByNumber(DENTAL_PBX_ID, '200').member_ids = [1002, 1003]
  // Jose stays a member, but `find` drops inactive extensions before it selects members, so only
  // Mia rings.
  findByNumber(DENTAL_PBX_ID, '1002').is_active = false
  const { session } = anna.call('200')
  await until(() => mia.invitations[0]?.state === SessionState.Initial)
  await session.cancel()
  expect(await anna.call('1002').status).toBe(404)
  expect(jose.invitations).toHaveLength(0)
})

// 1003 exists without a phone. Four digits without an active extension give 404, as they are too
// short for an external number.
it.each([
  ['1003', 480],
  ['1999', 404],
  ['5901', 404],
])('responds to a call to %s with %i', async (number, status) => {
  const anna = await register('anna')
  expect(await anna.call(number).status).toBe(status)
})

it('connects all callers in a conference room with each other', async () => {
  const phones = [await register('anna', 500), await register('jose', 800), await register('mia', 1100)]
  const sessions = phones.map(phone => phone.call('400').session)
  const getHeardTones = () =>
    sessions.map(session => [500, 800, 1100].filter(hertz => hearsFrequency(session, hertz)).join())
  // One group per phone, in order: Anna hears 800 and 1100, but not her own 500.
  await until(() => getHeardTones().join(' ') === '800,1100 500,1100 500,800')
  await sessions[0]?.bye()
  // With two parties left, packets are relayed directly instead of mixed.
  await until(() => getHeardTones().slice(1).join(' ') === '1100 800')
})
