/*
 * Checks call transfers against a running PBX, using test phones that each send their own tone.
 * Each test starts with Anna talking to José; `session` is Anna's end of that call and
 * `invitation` is José's. A transfer is judged by the status of the request, the reports that
 * follow, and which tone reaches which end. Changes that arrive over the network are awaited with
 * `until`.
 */
import { expect, it } from 'vitest'
import { HOLD_HERTZ, RING_HERTZ } from './conversation'
import {
  establishTestCall,
  hasSessionEnded,
  hearsFrequency,
  hold,
  startPbxForEachTest,
  until,
} from './test-phone'

/**
 * Registers the hooks that start a new service before each test, so `getService` has a value only
 * once a test runs.
 */
const { getService, register } = startPbxForEachTest()

/** Connects Anna (500 Hz) with José (800 Hz), and registers a phone for Mia (1100 Hz). */
async function connectAnnaAndJose() {
  // `Promise.all` keeps the input order, so each name gets its own phone even if another registers
  // first.
  const people = await Promise.all([register('anna', 500), register('jose', 800), register('mia', 1100)])
  const [anna, jose, mia] = people
  const [session, invitation] = await establishTestCall(anna, '1002', jose)
  return { anna, jose, mia, session, invitation }
}

it('transfers the other party, which hears the ringing and then the new party', async () => {
  const { anna, mia, session, invitation } = await connectAnnaAndJose()
  const progress = anna.collectTransferReports(session)
  expect(await anna.transfer(session, '1003')).toBe(202)
  await until(() => hasSessionEnded(session) && hearsFrequency(invitation, RING_HERTZ))
  // The second report is already there before Mia picks up, so 200 doesn't mean that she has
  // answered.
  expect(progress).toEqual(['SIP/2.0 100 Trying', 'SIP/2.0 200 OK'])
  const transferred = await mia.pickUp()
  expect(transferred.remoteIdentity.displayName).toBe('José Núñez')
  await until(() => hearsFrequency(invitation, 1100) && hearsFrequency(transferred, 800))
  await invitation.bye()
  await until(() => hasSessionEnded(transferred))
})

it('leaves the call as it is when the transfer fails', async () => {
  const { anna, mia, session, invitation } = await connectAnnaAndJose()
  const progress = anna.collectTransferReports(session)
  const { faults } = getService().pbx
  faults.respondWith('REFER', 603)
  expect(await anna.transfer(session, '1003')).toBe(603)
  // The injected 603 covers one request: this one reaches the normal handling and gets 404 for an
  // unknown number.
  expect(await anna.transfer(session, '1999')).toBe(404)
  mia.isBusy = true
  // Here 202 only accepts the request. Mia's refusal arrives later, as a report.
  expect(await anna.transfer(session, '1003')).toBe(202)
  await until(() => progress.at(-1) === 'SIP/2.0 486 Busy Here')
  expect(hearsFrequency(session, 800) && hearsFrequency(invitation, 500)).toBe(true)
  await session.bye()
  await until(() => hasSessionEnded(invitation))
})

it('disconnects the other party if the transfer is not answered', async () => {
  const { anna, mia, session, invitation } = await connectAnnaAndJose()
  await anna.transfer(session, '1003')
  await until(() => hasSessionEnded(session))
  await mia.invitations[0]?.reject()
  await until(() => hasSessionEnded(invitation))
})

it('connects the parties of both calls of the app', async () => {
  const { anna, mia, session, invitation } = await connectAnnaAndJose()
  await hold(session, 'sendonly')
  const [second, consulted] = await establishTestCall(anna, '1003', mia)
  // Passing a session instead of a number asks the PBX to join José with the far end of `second`,
  // which is Mia.
  expect(await anna.transfer(session, second)).toBe(202)
  await until(() => hasSessionEnded(session) && hasSessionEnded(second))
  await until(() => hearsFrequency(invitation, 1100) && hearsFrequency(consulted, 800))
})

it('keeps a parked call until a phone dials the lot', async () => {
  const { anna, mia, session, invitation } = await connectAnnaAndJose()
  const lot = await mia.watch('park+5901')
  // Waits for the first report before parking, because the exact lists below depend on its coming
  // first.
  await until(() => lot.join() === 'terminated')
  expect(await anna.transfer(session, 'park+5901')).toBe(202)
  await until(() => hasSessionEnded(session) && hearsFrequency(invitation, HOLD_HERTZ))
  expect(lot).toEqual(['terminated', 'confirmed'])

  const [other] = await establishTestCall(anna, '1003', mia)
  // José still occupies the lot, so it is busy and the call with Mia isn't parked.
  expect(await anna.transfer(other, 'park+5901')).toBe(486)
  const { session: fetched, status } = anna.call('5901')
  expect(await status).toBe(200)
  await until(() => hearsFrequency(fetched, 800) && hearsFrequency(invitation, 500))
  expect(lot).toEqual(['terminated', 'confirmed', 'terminated'])
  expect(await anna.transfer(fetched, 'park+5902')).toBe(202)
  await invitation.bye()
  // José hung up while parked, which empties the lot, so dialing it finds nobody.
  expect(await anna.call('5902').status).toBe(404)
})
