/*
 * Drives the PBX from both ends: SIP apps place and receive calls, while an external phone
 * answers, rings or is busy as `behavior` says. Audio is checked by frequency, so each side sends
 * a tone of its own and the other must hear it. Most steps run asynchronously, so the tests poll
 * with `until` before they rely on an effect.
 */
import { randomUUID } from 'node:crypto'
import { SessionState } from 'sip.js'
import { expect, it } from 'vitest'
import { establishTestCall, hasSessionEnded, hearsFrequency, startPbxForEachTest, until } from './test-phone'

/** The uuid of José's extension. */
const JOSE_LINE = 'eeeeeeee-0000-4000-8000-000000001002'

const { getService, connect, register } = startPbxForEachTest()

it('registers a phone with the right password, and reports the reason of a rejection', async () => {
  const anna = await connect('anna')
  const { faults, requests } = getService().pbx
  // The fault covers one request only, so the first registration fails with this reason and the
  // second succeeds.
  faults.respondWith('REGISTER', 403, { reason: 'Too many phones' })
  expect(await anna.register()).toBe('Too many phones')
  expect(await anna.register()).toBe('OK')
  // One request met the fault. The successful registration took two: one that was challenged and
  // its repetition with the password.
  expect(requests).toHaveLength(3)
  const intruder = await connect('jose', 0, 'guessed')
  expect(await intruder.register()).toBe('Unauthorized')
})

it('applies a fault to the next request', async () => {
  const [anna, jose] = await Promise.all([register('anna', 500), register('jose', 800)])
  const { faults, requests } = getService().pbx
  // Three INVITEs in a row use up these faults in order: the first call gets 486, the second no
  // response, and the third a 407, after which the app repeats the request with its password and
  // gets through.
  faults.respondWith('INVITE', 486, { extension: '1001' })
  faults.silence('INVITE')
  faults.respondWith('INVITE', 407)
  expect(await anna.call('1002').status).toBe(486)
  let isAnswered = false
  void anna.call('1002').status.then(() => {
    isAnswered = true
  })
  // The second INVITE must have used up the silence before the next call starts, or that call
  // could take it instead.
  await until(() => requests.filter(({ method }) => method === 'INVITE').length === 2)
  await establishTestCall(anna, '1002', jose)
  expect(isAnswered).toBe(false)
})

it('connects calls from and to external numbers', async () => {
  const anna = await register('anna', 500)
  const jane = getService().pbx.getExternalPhone('+12025550199', 'Jane Roe')
  // The tone outlasts a call: `startCall` resets the digits and the tone detector but not what the
  // phone sends, so 800 Hz is heard in the later calls too.
  jane.speak(800)
  const givenUp = jane.call('anna')
  await until(() => anna.invitations.length === 1)
  jane.hangUp()
  const uuid = randomUUID()
  const answered = jane.call('anna', { uuid, queueId: '300', isIntercom: true })
  // The first call still ends with 487 although the second has begun, because `startCall` gave the
  // phone a new `endController` and the old signal stays aborted.
  expect(await givenUp).toBe(487)
  await until(() => hasSessionEnded(anna.invitations[0]))
  const invitation = await anna.pickUp()
  expect(await answered).toBe(200)
  // A uuid has 36 characters, so this compares just the start of the session's id.
  expect(invitation.id.slice(0, 36)).toBe(uuid)
  expect(invitation.remoteIdentity).toMatchObject({ displayName: 'Jane Roe', uri: { user: '+12025550199' } })
  expect(invitation.request.getHeader('Queue-Id')).toBe('300')
  expect(invitation.request.getHeader('Alert-Info')).toContain('answer-after=0')
  // Audio must flow both ways: 800 Hz from Jane to the app, 500 Hz from the app to Jane.
  await until(() => hearsFrequency(invitation, 800) && jane.hears(500))
  await invitation.info({ requestOptions: { body: dtmf('#') } })
  await until(() => jane.digits === '#')
  jane.hangUp()
  await until(() => hasSessionEnded(invitation))

  const call = anna.call('+12025550199', ['X-CALLER-ID: +12025550102'])
  expect(await call.status).toBe(200)
  expect(jane.callerId).toBe('+12025550102')
  await until(() => hearsFrequency(call.session, 800))
  await call.session.bye()
  jane.behavior = 'ring'
  const canceledCall = anna.call('+12025550199')
  // The call must still be unanswered here, since a cancel applies only to a pending invitation.
  await until(() => canceledCall.session.state === SessionState.Establishing)
  await canceledCall.session.cancel()
  expect(await canceledCall.status).toBe(487)
  jane.behavior = 'answer'
  // This succeeds only if the canceled call made the phone hang up. With its packet timer still
  // running, `ring` would return 486.
  const nextCall = anna.call('+12025550199')
  expect(await nextCall.status).toBe(200)
  await nextCall.session.bye()
  jane.behavior = 'busy'
  expect(await anna.call('+12025550199').status).toBe(486)
})

/**
 * Builds the INFO body for one key press. The digit in its `Signal` line ends up in the other
 * party's `digits`.
 */
function dtmf(digit: string) {
  return {
    contentDisposition: 'render',
    contentType: 'application/dtmf-relay',
    content: `Signal=${digit}\r\nDuration=250`,
  }
}

it('rings the app for "click to call", and reports the status of the call', async () => {
  const anna = await register('anna')
  const { apiUrl, accounts } = getService()
  const headers = {
    Authorization: `Bearer ${accounts.signIn('anna').access}`,
    'Content-Type': 'application/json',
  }
  const body = JSON.stringify({ phone_number: '+12025550199', auto_answer: false })
  const clicked = await fetch(`${apiUrl}/app/v1/extensions/1001/click-to-call/`, {
    method: 'POST',
    headers,
    body,
  })
  expect(clicked.status).toBe(204)
  const invitation = await anna.pickUp()
  expect(invitation.request.getHeader('X-Click-To-Call')).toBe('true')
  // The call's uuid, cut from the session's id, is also its key in the HTTP API.
  const call = `${apiUrl}/app/v1/calls/${invitation.id.slice(0, 36)}/`
  expect(await (await fetch(call, { headers })).json()).toEqual({ status: 'in-progress' })
  await invitation.bye()
  // An ended call can still be looked up, whereas an unknown uuid gives 404.
  expect(await (await fetch(call, { headers })).json()).toEqual({ status: 'completed' })
  expect((await fetch(`${apiUrl}/app/v1/calls/${randomUUID()}/`, { headers })).status).toBe(404)
})

it('reports the presence of an extension', async () => {
  const [anna, jose, mia] = await Promise.all([register('anna'), register('jose'), register('mia')])
  // `states` keeps growing as notifications arrive. The first entry, `terminated`, comes from
  // subscribing while the extension is free.
  const states = await mia.watch(JOSE_LINE)
  const call = anna.call('1002')
  await until(() => states.join() === 'terminated,early')
  await jose.pickUp()
  await call.status
  await call.session.bye()
  // The exact list also shows that no state is reported twice in a row.
  await until(() => states.join() === 'terminated,early,confirmed,terminated')
})

it('stops without notice and starts again', async () => {
  const [anna, jose] = await Promise.all([register('anna', 500), register('jose', 800)])
  const [session, invitation] = await establishTestCall(anna, '1002', jose)
  getService().pbx.stop()
  await expect(connect('mia')).rejects.toThrow()
  // The audio stops in both directions, yet the apps are told nothing, so their sessions still
  // count as open at the end of the test.
  await until(() => !hearsFrequency(session, 800) && !hearsFrequency(invitation, 500))
  getService().pbx.start()
  const mia = await register('mia')
  // José's registration did not survive the restart, so his extension has no app to ring.
  expect(await mia.call('1002').status).toBe(480)
  expect([session, invitation].map(hasSessionEnded)).toEqual([false, false])
})
