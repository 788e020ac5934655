import type { ExternalPhone } from '../local-service/pbx/external-phone'
import { expect, type Phone, test } from './phone-fixtures'

const HOLD_TONE = 330

/** Calls Anna, who has no other call and accepts. Resolves to the id of the call. */
async function acceptCall(anna: Phone, caller: ExternalPhone): Promise<string> {
  void caller.call('anna')
  const [call] = await anna.expectCalls('RINGING')
  await anna.do('answerCall')
  return call?.callUuid ?? ''
}

test('two users see the name of each other, hear each other, and either can hang up', async ({
  openPhone,
}) => {
  const anna = await openPhone('anna', 500)
  const jose = await openPhone('jose', 800)
  await anna.do('startCall', '1002')
  const [ringing] = await jose.expectCalls('RINGING')
  expect(ringing).toMatchObject({ name: 'Anna Peeters', number: '1001', direction: 'inbound' })
  await anna.expectCalls('RINGING')
  await jose.do('answerCall')
  await anna.expectToHear(800)
  await jose.expectToHear(500)
  await anna.expectSilence(500)

  await jose.do('endAllSoftphoneCalls')
  await anna.expectCalls()
  await jose.expectCalls()
  await jose.do('startCall', '1001')
  await anna.expectCalls('RINGING')
  await anna.do('answerCall')
  await jose.expectToHear(500)
  await jose.do('endAllSoftphoneCalls')
  await anna.expectCalls()
  expect(await anna.do('countFinalCallEnds')).toBe(2)
})

test('a second call is answered while the first one is held, parked or ended', async ({
  openPhone,
  service,
}) => {
  const { pbx } = service
  const [first, second, third] = ['+15550101001', '+15550101002', '+15550101003'].map(number =>
    pbx.getExternalPhone(number),
  )
  if (!first || !second || !third) throw new Error('An external phone is missing.')
  first.speak(600)
  second.speak(700)
  const anna = await openPhone('anna', 500)
  await anna.do('set', 'webPhone', { hasCallWaiting: false })
  await acceptCall(anna, first)
  await anna.expectToHear(600)

  void second.call('anna')
  await anna.expectCalls('CONNECTED', 'RINGING')
  await anna.do('answerCallWithHoldCurrent')
  await anna.expectToHear(700)
  await anna.expectSilence(600)
  await expect.poll(() => first.hears(HOLD_TONE) && second.hears(500)).toBe(true)
  expect(first.hears(500)).toBe(false)

  const [heldCall] = await anna.expectCalls('CONNECTED', 'CONNECTED')
  await anna.do('switchCall', heldCall?.callUuid ?? '')
  await anna.expectToHear(600)
  await expect.poll(() => first.hears(500) && second.hears(HOLD_TONE)).toBe(true)
  second.hangUp()
  await anna.expectCalls('CONNECTED')

  void second.call('anna')
  await anna.expectCalls('CONNECTED', 'RINGING')
  await anna.do('answerCallWithParkCurrent', '5901')
  await anna.expectToHear(700)
  await anna.expectCalls('CONNECTED')
  await expect.poll(() => first.hears(HOLD_TONE)).toBe(true)

  void third.call('anna')
  await anna.expectCalls('CONNECTED', 'RINGING')
  await anna.do('answerCallWithEndCurrent')
  await expect.poll(() => third.hears(500)).toBe(true)
  expect(second.endSignal.aborted).toBe(true)
  await anna.expectCalls('CONNECTED')
})

test('a call on hold stays on hold when the PBX renews it', async ({ openPhone, service }) => {
  const caller = service.pbx.getExternalPhone('+15550101001')
  caller.speak(600)
  const anna = await openPhone('anna', 500)
  const callUuid = await acceptCall(anna, caller)
  await anna.expectToHear(600)
  await anna.do('holdCall', callUuid)
  for (const hasOffer of [true, false]) {
    expect(await service.pbx.renewCalls({ hasOffer })).toEqual([200])
    await new Promise(resolve => setTimeout(resolve, 1000))
    await expect.poll(() => caller.hears(HOLD_TONE)).toBe(true)
  }
  await anna.do('holdCall', callUuid)
  expect(await service.pbx.renewCalls({ hasOffer: false })).toEqual([200])
  await anna.expectToHear(600)
  await expect.poll(() => caller.hears(500)).toBe(true)
})

test('a call is put on hold before the PBX has acknowledged the answer', async ({ openPhone, service }) => {
  const caller = service.pbx.getExternalPhone('+15550101001')
  const anna = await openPhone('anna', 500)
  void caller.call('anna')
  const [ringing] = await anna.expectCalls('RINGING')
  const resumeConnections = service.pbx.pauseConnections()
  await anna.do('answerCall')
  void anna.do('holdCall', ringing?.callUuid ?? '')
  await new Promise(resolve => setTimeout(resolve, 500))
  resumeConnections()
  await expect.poll(() => caller.hears(HOLD_TONE)).toBe(true)
  expect(await anna.expectCalls('CONNECTED')).toMatchObject([{ isOnHold: true }])
})

for (const hasOffer of [true, false]) {
  test(`a call is put on hold while the PBX renews it ${hasOffer ? 'with' : 'without'} an offer`, async ({
    openPhone,
    service,
  }) => {
    const { pbx } = service
    const [first, second] = [pbx.getExternalPhone('+15550101001'), pbx.getExternalPhone('+15550101002')]
    second.speak(700)
    const anna = await openPhone('anna', 500)
    await anna.do('set', 'webPhone', { hasCallWaiting: false })
    await acceptCall(anna, first)
    await expect.poll(() => first.hears(500)).toBe(true)
    void second.call('anna')
    await anna.expectCalls('CONNECTED', 'RINGING')

    const renewal = pbx.renewCalls({ hasOffer, ackDelayMs: 1000 })
    await new Promise(resolve => setTimeout(resolve, 300))
    await anna.do('answerCallWithHoldCurrent')
    expect(await renewal).toEqual([200])
    expect(await anna.expectCalls('CONNECTED', 'CONNECTED')).toMatchObject([{ isOnHold: true }, {}])
    await anna.expectToHear(700)
    await expect.poll(() => first.hears(HOLD_TONE) && second.hears(500)).toBe(true)
  })
}

for (const audioPath of ['through the mixer', 'directly']) {
  test(`a user whose audio is sent ${audioPath} stays muted through a hold, and is heard after unmuting`, async ({
    openPhone,
    service,
  }) => {
    const caller = service.pbx.getExternalPhone('+15550101001')
    caller.speak(600)
    const anna = await openPhone('anna', 500)
    if (audioPath === 'directly') await anna.do('enableFeatures')
    void caller.call('anna')
    const [ringing] = await anna.expectCalls('RINGING')
    const callUuid = ringing?.callUuid ?? ''
    await anna.do('answerCall')
    await expect.poll(() => caller.hears(500)).toBe(true)

    for (const key of ['1', '#']) await anna.do('sendDtmf', callUuid, key)
    expect(caller.digits).toBe('1#')
    await anna.do('muteCall', callUuid, true)
    await expect.poll(() => caller.hears(500)).toBe(false)
    const wasHeard = caller.listenFor(500)
    await anna.do('holdCall', callUuid)
    await expect.poll(() => caller.hears(HOLD_TONE)).toBe(true)
    await anna.do('holdCall', callUuid)
    await expect.poll(() => caller.hears(HOLD_TONE)).toBe(false)
    service.pbx.faults.respondWith('REFER', 603)
    expect(await anna.do('transferCall', callUuid, '1003')).toBe(false)
    service.pbx.faults.respondWith('transfer', 486)
    expect(await anna.do('transferCall', callUuid, '1003')).toBe(false)
    await anna.expectToHear(600)
    expect(wasHeard()).toBe(false)
    await anna.do('muteCall', callUuid, false)
    await expect.poll(() => caller.hears(500)).toBe(true)
    await anna.expectToHear(600)
  })
}

test('an action that the PBX rejects is not shown as successful', async ({ openPhone, service }) => {
  const { pbx } = service
  const caller = pbx.getExternalPhone('+15550101001')
  caller.speak(600)
  const anna = await openPhone('anna', 500)
  void caller.call('anna')
  const [ringing] = await anna.expectCalls('RINGING')
  const callUuid = ringing?.callUuid ?? ''
  await anna.do('answerCall')

  pbx.faults.respondWith('re-INVITE', 488)
  await anna.do('holdCall', callUuid)
  expect(await anna.do('calls')).toMatchObject([{ isOnHold: false, isHoldPending: false }])
  await anna.expectToHear(600)
  // Status 491 means that the remote party is changing the call at the same time.
  pbx.faults.respondWith('re-INVITE', 491)
  await anna.do('holdCall', callUuid)
  expect(await anna.do('calls')).toMatchObject([{ isOnHold: true }])
  pbx.faults.respondWith('re-INVITE', 488)
  await anna.do('holdCall', callUuid)
  expect(await anna.do('calls')).toMatchObject([{ isOnHold: true }])
  await anna.do('holdCall', callUuid)
  await expect.poll(() => caller.hears(500)).toBe(true)

  pbx.faults.respondWith('REFER', 603)
  expect(await anna.do('transferCall', callUuid, '1003')).toBe(false)
  pbx.getExternalPhone('+15550101009').behavior = 'busy'
  expect(await anna.do('transferCall', callUuid, '+15550101009')).toBe(false)
  expect(await anna.do('parkCall', callUuid, '5999')).toBe(false)
  await anna.expectCalls('CONNECTED')
  await expect.poll(() => caller.hears(500)).toBe(true)
})

test('a failed transfer that the PBX had accepted keeps both calls', async ({ openPhone, service }) => {
  const [caller, supplier] = [
    service.pbx.getExternalPhone('+15550101001'),
    service.pbx.getExternalPhone('+15550101002'),
  ]
  const anna = await openPhone('anna', 500)
  await acceptCall(anna, caller)
  await anna.do('startCall', supplier.number)
  const [first, second] = await anna.expectCalls('CONNECTED', 'CONNECTED')
  service.pbx.faults.respondWith('transfer', 486)
  expect(await anna.do('attendedTransferCall', first?.callUuid ?? '', second?.callUuid ?? '')).toBe(false)
  await anna.expectCalls('CONNECTED', 'CONNECTED')
  await expect.poll(() => caller.hears(HOLD_TONE) && supplier.hears(500)).toBe(true)
})

test('a call is transferred to a colleague, and two callers are connected with each other', async ({
  openPhone,
  service,
}) => {
  const { pbx } = service
  const caller = pbx.getExternalPhone('+15550101001')
  const supplier = pbx.getExternalPhone('+15550101002')
  caller.speak(600)
  supplier.speak(700)
  const anna = await openPhone('anna', 500)
  const mia = await openPhone('mia', 900)
  const callUuid = await acceptCall(anna, caller)
  expect(await anna.do('transferCall', callUuid, '1003')).toBe(true)
  await anna.expectCalls()
  await mia.expectCalls('RINGING')
  await mia.do('answerCall')
  await mia.expectToHear(600)

  await mia.do('startCall', supplier.number)
  const [first, second] = await mia.expectCalls('CONNECTED', 'CONNECTED')
  expect(first).toMatchObject({ isOnHold: true })
  expect(await mia.do('attendedTransferCall', first?.callUuid ?? '', second?.callUuid ?? '')).toBe(true)
  await mia.expectCalls()
  await expect.poll(() => caller.hears(700) && supplier.hears(600)).toBe(true)
})

test('a colleague sees that a parking lot is occupied, and retrieves the caller', async ({
  openPhone,
  service,
}) => {
  const caller = service.pbx.getExternalPhone('+15550101001')
  const anna = await openPhone('anna', 500)
  const jose = await openPhone('jose', 800)
  const lots = (first: string) => [
    ['5901', first],
    ['5902', 'available'],
  ]
  await expect.poll(() => jose.do('parkingLots')).toEqual(lots('available'))
  const callUuid = await acceptCall(anna, caller)
  expect(await anna.do('parkCall', callUuid, '5901')).toBe(true)
  await anna.expectCalls()
  await expect.poll(() => jose.do('parkingLots')).toEqual(lots('unavailable'))
  await jose.do('startCall', '5901')
  await expect.poll(() => caller.hears(800)).toBe(true)
  expect(await jose.do('calls')).toMatchObject([{ name: 'Parking 1', isUnparked: true }])
  await expect.poll(() => jose.do('parkingLots')).toEqual(lots('available'))
})

test('three people in a conference hear each other, and two continue when one leaves', async ({
  openPhone,
  service,
}) => {
  const { pbx } = service
  const caller = pbx.getExternalPhone('+15550101001')
  const supplier = pbx.getExternalPhone('+15550101002')
  caller.speak(600)
  supplier.speak(700)
  const anna = await openPhone('anna', 500)
  await acceptCall(anna, caller)
  await anna.do('startCall', supplier.number)
  const calls = await anna.expectCalls('CONNECTED', 'CONNECTED')
  await anna.do(
    'mergeCalls',
    calls.map(call => call.callUuid),
  )
  await anna.expectToHear(600, 700)
  await expect.poll(() => caller.hears(700) && caller.hears(500)).toBe(true)
  await expect.poll(() => supplier.hears(600) && supplier.hears(500)).toBe(true)
  expect(caller.hears(600)).toBe(false)

  await anna.do('toggleMuteConference')
  await expect.poll(() => anna.do('conference')).toMatchObject({ isMuted: true, isOnHold: false })
  // Both are checked at once: on a busy machine, the phones may hear nothing at all for a moment.
  await expect.poll(() => [500, 700].map(hertz => caller.hears(hertz))).toEqual([false, true])
  await expect.poll(() => supplier.hears(500)).toBe(false)
  await anna.do('toggleMuteConference')
  caller.hangUp()
  await anna.expectCalls('CONNECTED')
  await expect.poll(() => supplier.hears(500)).toBe(true)
  await anna.expectToHear(700)
})

test('a call survives a short network failure, and the phone reconnects after an outage', async ({
  openPhone,
  service,
}) => {
  const { pbx, accounts } = service
  const caller = pbx.getExternalPhone('+15550101001')
  const anna = await openPhone('anna', 500)
  const callUuid = await acceptCall(anna, caller)
  const resume = pbx.pause()
  await new Promise(resolve => setTimeout(resolve, 3000))
  resume()
  await expect.poll(() => caller.hears(500)).toBe(true)
  expect(await anna.do('calls')).toMatchObject([{ callUuid, status: 'CONNECTED' }])

  pbx.stop()
  accounts.expireAccessToken('anna')
  await expect.poll(() => anna.do('status')).toBe('TRANSPORT_DISCONNECTED')
  await new Promise(resolve => setTimeout(resolve, 5000))
  pbx.start()
  await expect.poll(() => anna.do('status'), { timeout: 60_000 }).toBe('READY')
  await anna.expectCalls()
  void caller.call('anna')
  await anna.expectCalls('RINGING')
})

test('the audio of a call takes another network route when the network changes', async ({
  openPhone,
  service,
}) => {
  const caller = service.pbx.getExternalPhone('+15550101001')
  caller.speak(600)
  const anna = await openPhone('anna', 500)
  await acceptCall(anna, caller)
  await anna.expectToHear(600)
  const changeNetwork = async (whileRenewing = async () => {}) => {
    const getConnectionId = () => anna.do('getConnectionId')
    const before = await getConnectionId()
    await anna.do('loseConnection')
    await whileRenewing()
    await expect.poll(getConnectionId).not.toBe(before)
  }
  const expectConversation = async () => {
    await anna.expectToHear(600)
    await expect.poll(() => caller.hears(500)).toBe(true)
    await anna.expectCalls('CONNECTED')
  }
  await changeNetwork()
  await expectConversation()

  // The PBX also renews the call, while the browser is still looking for the new network routes.
  await anna.page.evaluate(() => {
    const { setLocalDescription } = RTCPeerConnection.prototype
    RTCPeerConnection.prototype.setLocalDescription = async function (
      this: RTCPeerConnection,
      ...description: unknown[]
    ) {
      await Reflect.apply(setLocalDescription, this, description)
      await new Promise(resolve => setTimeout(resolve, 1000))
    }
  })
  await changeNetwork(async () => void (await service.pbx.renewCalls()))
  await expectConversation()

  service.pbx.faults.respondWith('re-INVITE', 503)
  await changeNetwork()
})

test('both parties hear each other soon after the network changed and the connection was silently lost', async ({
  openPhone,
  service,
}) => {
  const { pbx } = service
  const caller = pbx.getExternalPhone('+15550101001')
  caller.speak(600)
  const anna = await openPhone('anna', 500, page => page.clock.install())
  await acceptCall(anna, caller)
  await anna.expectToHear(600)
  const getConnectionId = () => anna.do('getConnectionId')
  const before = await getConnectionId()
  pbx.pauseConnections()
  await anna.do('loseConnection')
  await anna.page.clock.runFor(10_000)
  await expect.poll(getConnectionId).not.toBe(before)
  await expect.poll(async () => (await anna.do('calls'))[0]?.isAwaitingMedia).toBe(false)
  await anna.expectToHear(600)
  await expect.poll(() => caller.hears(500)).toBe(true)
})

test('a call continues while its signaling connection is lost, and can still be ended', async ({
  openPhone,
  service,
}) => {
  const caller = service.pbx.getExternalPhone('+15550101001')
  caller.speak(600)
  const anna = await openPhone('anna', 500)
  void caller.call('anna')
  const [ringing] = await anna.expectCalls('RINGING')
  const callUuid = ringing?.callUuid ?? ''
  await anna.do('answerCall')
  await anna.expectToHear(600)
  const wasHeard = caller.listenFor(HOLD_TONE)

  const findRequests = (method: string) =>
    service.pbx.requests.filter(request => request.method === method).map(({ headers }) => headers.join())
  const registered = () => findRequests('REGISTER').length
  const before = registered()
  const endOutage = service.pbx.closeConnections()
  await new Promise(resolve => setTimeout(resolve, 3000))
  await anna.expectToHear(600)
  await expect.poll(() => caller.hears(500)).toBe(true)
  endOutage()
  await expect.poll(registered, { timeout: 30_000 }).toBeGreaterThan(before)
  expect(await anna.expectCalls('CONNECTED')).toMatchObject([{ callUuid }])
  expect(wasHeard()).toBe(false)
  expect(findRequests('REGISTER').join()).not.toContain('expires=0')
  await expect.poll(() => anna.do('status')).toBe('READY')
  await anna.do('holdCall', callUuid)
  await expect.poll(() => caller.hears(HOLD_TONE)).toBe(true)
  await anna.do('holdCall', callUuid)
  await expect.poll(() => caller.hears(500)).toBe(true)

  // The response to the hold is lost with the connection, which must not block the next attempt.
  service.pbx.pauseConnections()
  void anna.do('holdCall', callUuid)
  const isHoldPending = async () => (await anna.do('calls'))[0]?.isHoldPending
  await expect.poll(isHoldPending).toBe(true)
  await new Promise(resolve => setTimeout(resolve, 1000))
  const previousCount = registered()
  service.pbx.closeConnections()()
  await expect.poll(registered).toBeGreaterThan(previousCount)
  await expect.poll(isHoldPending, { timeout: 5000 }).toBe(false)
  await anna.do('holdCall', callUuid, true)
  await expect.poll(() => caller.hears(HOLD_TONE)).toBe(true)
  caller.hangUp()
  await anna.expectCalls()

  await acceptCall(anna, caller)
  await expect.poll(() => caller.hears(500)).toBe(true)
  const restoreConnections = service.pbx.closeConnections()
  await anna.do('endAllSoftphoneCalls')
  expect(await anna.do('calls')).toEqual([])
  await expect.poll(() => caller.hears(500)).toBe(false)
  await anna.expectSilence(600)
  // The PBX must learn of the end, because the caller may otherwise stay in the call.
  expect(findRequests('BYE')).toEqual([])
  restoreConnections()
  await expect.poll(() => findRequests('BYE').length, { timeout: 30_000 }).toBeGreaterThan(0)
})

test('a call stops ringing when the connection to the PBX is lost', async ({ openPhone, service }) => {
  const caller = service.pbx.getExternalPhone('+15550101001')
  const anna = await openPhone('anna', 500)
  void caller.call('anna')
  await anna.expectCalls('RINGING')
  service.pbx.closeConnections()
  await anna.expectCalls()
})

test('unwanted calls do not ring, and an intercom call is marked', async ({ openPhone, service }) => {
  const { pbx } = service
  const [first, second] = [pbx.getExternalPhone('+15550101001'), pbx.getExternalPhone('+15550101002')]
  const anna = await openPhone('anna', 500)
  await anna.do('set', 'webPhone', { allowClickToCallIncoming: false })
  expect(await second.call('anna', { isClickToCall: true })).toBe(480)
  void first.call('anna', { isIntercom: true })
  expect(await anna.expectCalls('RINGING')).toMatchObject([{ isPageOrIntercom: true }])
  await anna.do('answerCall')
  expect(await second.call('anna')).toBe(486)
  await anna.expectCalls('CONNECTED')
})

test('the remote party cannot make the phone call another number', async ({ openPhone, service }) => {
  const caller = service.pbx.getExternalPhone('+15550101001', 'Jane "JJ" Roe')
  const otherCaller = service.pbx.getExternalPhone('+15550101002')
  const anna = await openPhone('anna', 500)
  void caller.call('anna')
  expect(await anna.expectCalls('RINGING')).toMatchObject([{ name: 'Jane "JJ" Roe' }])
  await anna.do('answerCall')
  await expect.poll(() => caller.hears(500)).toBe(true)
  expect(await caller.requestCall(otherCaller.number)).toBe(603)
  await expect.poll(() => caller.hears(500)).toBe(true)
  expect(service.pbx.requests.map(({ method }) => method)).not.toContain('INVITE')
})

test('a call with an unreadable caller is rejected at once, so that it rings on another phone', async ({
  openPhone,
  service,
}) => {
  const caller = service.pbx.getExternalPhone('+15550101001')
  await openPhone('anna', 500)
  expect(await caller.call('anna', { from: 'unknown:+15550101001' })).toBe(400)
})

test('a caller with a telephone address instead of a SIP address is connected', async ({
  openPhone,
  service,
}) => {
  const caller = service.pbx.getExternalPhone('+15550101001')
  const anna = await openPhone('anna', 500)
  const from = 'tel:+15550101001;phone-context=carrier.example'
  void caller.call('anna', { from })
  await anna.expectCalls('RINGING')
  caller.hangUp()
  await anna.expectCalls()

  void caller.call('anna', { from })
  expect(await anna.expectCalls('RINGING')).toMatchObject([{ number: '+15550101001' }])
  await anna.do('answerCall')
  await expect.poll(() => caller.hears(500)).toBe(true)
  caller.hangUp()
  await anna.expectCalls()
})

test('the first call resumes when the second caller hangs up before being connected', async ({
  openPhone,
  service,
}) => {
  const [first, second] = [
    service.pbx.getExternalPhone('+15550101001'),
    service.pbx.getExternalPhone('+15550101002'),
  ]
  first.speak(600)
  const anna = await openPhone('anna', 500)
  await anna.do('set', 'webPhone', { hasCallWaiting: false })
  await acceptCall(anna, first)
  await anna.expectToHear(600)
  void second.call('anna')
  await anna.expectCalls('CONNECTED', 'RINGING')

  // The hold is still pending when the second caller hangs up.
  const resume = service.pbx.pauseConnections()
  const answered = anna.do('answerCallWithHoldCurrent')
  await expect.poll(async () => (await anna.do('calls'))[0]?.isHoldPending).toBe(true)
  second.hangUp()
  resume()
  await answered
  expect(await anna.expectCalls('CONNECTED')).toMatchObject([{ isOnHold: false }])
  await anna.expectToHear(600)
  await expect.poll(() => first.hears(500)).toBe(true)
})

test('a user who cancels an unanswered call can receive the next one', async ({ openPhone, service }) => {
  const [callee, caller] = [
    service.pbx.getExternalPhone('+15550101001'),
    service.pbx.getExternalPhone('+15550101002'),
  ]
  const anna = await openPhone('anna', 500)
  const resume = service.pbx.pauseConnections()
  await anna.do('startCall', callee.number)
  await anna.expectCalls('CONNECTING')
  await anna.do('endAllSoftphoneCalls')
  expect(await anna.do('calls')).toEqual([])
  // The called number answers after the call was canceled.
  resume()
  await expect.poll(() => callee.endSignal.aborted).toBe(true)
  void caller.call('anna')
  await anna.expectCalls('RINGING')
})

test('a call survives a stalled signaling connection while its audio continues', async ({
  openPhone,
  service,
}) => {
  const caller = service.pbx.getExternalPhone('+15550101001')
  const anna = await openPhone('anna', 500, page => page.clock.install())
  const callUuid = await acceptCall(anna, caller)
  await expect.poll(() => caller.hears(500)).toBe(true)
  const resume = service.pbx.pauseConnections()
  await anna.page.clock.runFor(30_000)
  resume()
  await anna.do('muteCall', callUuid, true)
  await expect.poll(() => caller.hears(500)).toBe(false)
  expect(await anna.expectCalls('CONNECTED')).toMatchObject([{ callUuid }])
})

test('a call can be put on hold soon after its signaling connection has stalled', async ({
  openPhone,
  service,
}) => {
  const caller = service.pbx.getExternalPhone('+15550101001')
  const anna = await openPhone('anna', 500, page => page.clock.install())
  const callUuid = await acceptCall(anna, caller)
  const resume = service.pbx.pauseConnections()
  const firstAttempt = anna.do('holdCall', callUuid, true)
  await anna.page.clock.runFor(10_000)
  await firstAttempt
  // The PBX receives the first attempt only now, after the phone has reconnected and reported the failure.
  resume()
  await new Promise(resolve => setTimeout(resolve, 1000))
  expect(await anna.expectCalls('CONNECTED')).toMatchObject([{ isOnHold: false }])
  await expect.poll(() => caller.hears(500)).toBe(true)
  await anna.do('holdCall', callUuid, true)
  await expect.poll(() => caller.hears(HOLD_TONE)).toBe(true)
})

test('an emergency call fails soon if the connection is silently lost, and the other call continues', async ({
  openPhone,
  service,
}) => {
  const anna = await openPhone('anna', 500, page => page.clock.install())
  const callUuid = await acceptCall(anna, service.pbx.getExternalPhone('+15550101001'))
  service.pbx.pause()
  await anna.do('startCall', '911')
  await anna.expectCalls('CONNECTED', 'CONNECTING')
  await anna.page.clock.runFor(13_000)
  await expect.poll(() => anna.do('calls'), { timeout: 8000 }).toMatchObject([{ callUuid }])
})

test('a silently lost connection is replaced, so that incoming calls still arrive', async ({
  openPhone,
  service,
}) => {
  const anna = await openPhone('anna', 500, page => page.clock.install())
  service.pbx.pause()
  await anna.page.clock.runFor(30_000)
  await expect(async () => {
    expect(await anna.do('status')).toBe('READY')
    void service.pbx.getExternalPhone('+15550101001').call('anna')
    await anna.expectCalls('RINGING')
  }).toPass()
})

test('a call keeps ringing when it cannot be answered because the microphone is unavailable', async ({
  openPhone,
  service,
}) => {
  const caller = service.pbx.getExternalPhone('+15550101001')
  const anna = await openPhone('anna', 500)
  await anna.page.evaluate(() => {
    const { getUserMedia } = navigator.mediaDevices
    navigator.mediaDevices.getUserMedia = async () => {
      navigator.mediaDevices.getUserMedia = getUserMedia
      throw new DOMException('Another program has it.', 'NotReadableError')
    }
  })
  await acceptCall(anna, caller)
  await anna.expectCalls('RINGING')
  await anna.do('answerCall')
  await expect.poll(() => caller.hears(500)).toBe(true)

  // Leaving the page ends the call.
  await anna.page.goto('about:blank')
  await expect.poll(() => caller.endSignal.aborted).toBe(true)
})

test('the caller hears the user again after the only microphone was unplugged and plugged in', async ({
  openPhone,
  service,
}) => {
  const caller = service.pbx.getExternalPhone('+15550101001')
  const anna = await openPhone('anna', 500)
  const headset = await anna.page.evaluateHandle(() => {
    const { mediaDevices } = navigator
    const { getUserMedia } = mediaDevices
    const createDevice = (kind: MediaDeviceKind): MediaDeviceInfo => {
      const info = { kind, deviceId: kind, groupId: kind, label: kind }
      return { ...info, toJSON: () => info }
    }
    let isPluggedIn = true
    let track: MediaStreamTrack | undefined
    mediaDevices.enumerateDevices = async () =>
      (isPluggedIn ? (['audioinput', 'audiooutput'] as const) : (['audiooutput'] as const)).map(createDevice)
    mediaDevices.getUserMedia = async () => {
      if (!isPluggedIn) throw new DOMException('No microphone is plugged in.', 'NotFoundError')
      const stream = await getUserMedia()
      track = stream.getAudioTracks()[0]
      return stream
    }
    return {
      unplug() {
        isPluggedIn = false
        track?.stop()
        track?.dispatchEvent(new Event('ended'))
        mediaDevices.dispatchEvent(new Event('devicechange'))
      },
      plugIn() {
        isPluggedIn = true
        mediaDevices.dispatchEvent(new Event('devicechange'))
      },
    }
  })
  await acceptCall(anna, caller)
  await expect.poll(() => caller.hears(500)).toBe(true)
  await headset.evaluate(({ unplug }) => unplug())
  await expect.poll(() => caller.hears(500)).toBe(false)
  await headset.evaluate(({ plugIn }) => plugIn())
  await expect.poll(() => caller.hears(500)).toBe(true)
})

test('a call arrives after a firewall silently dropped the connection to a PBX that ignores pings', async ({
  openPhone,
  service,
}) => {
  const { pbx } = service
  pbx.ignoresPings = true
  const anna = await openPhone('anna', 500)
  const count = (method: string) => pbx.requests.filter(request => request.method === method).length
  await expect.poll(() => count('OPTIONS'), { timeout: 60_000 }).toBeGreaterThan(0)
  const before = count('REGISTER')
  pbx.pauseConnections()
  await expect.poll(() => count('REGISTER'), { timeout: 60_000 }).toBeGreaterThan(before + 1)
  await expect.poll(() => anna.do('status')).toBe('READY')
  void pbx.getExternalPhone('+15550101001').call('anna')
  await anna.expectCalls('RINGING')
})

test('a call is rejected when the browser supports none of its codecs', async ({ openPhone, service }) => {
  const anna = await openPhone('anna', 500)
  const caller = service.pbx.getExternalPhone('+15550101001')
  await anna.page.evaluate(() => {
    const { createAnswer } = RTCPeerConnection.prototype
    // Browsers answer like this when they know none of the offered codecs.
    RTCPeerConnection.prototype.createAnswer = async function (this: RTCPeerConnection) {
      const { type, sdp } = await Reflect.apply(createAnswer, this, [])
      return { type, sdp: sdp?.replace(/^m=audio \d+/m, 'm=audio 0') }
    } as typeof createAnswer
  })
  const response = caller.call('anna')
  await anna.expectCalls('RINGING')
  await anna.do('answerCall')
  expect(await response).toBe(488)
  await anna.expectCalls()
})

for (const [description, announcesOnOtherBranch] of [
  ['', false],
  [' from another branch of a forked call', true],
] as const) {
  test(`an announcement before the answer${description} is heard, and the call still connects`, async ({
    openPhone,
    service,
  }) => {
    const anna = await openPhone('anna', 500)
    const clinic = service.pbx.getExternalPhone('+15550101001')
    clinic.behavior = 'announce'
    clinic.announcesOnOtherBranch = announcesOnOtherBranch
    clinic.speak(700)
    await anna.do('startCall', '+15550101001')
    const [ringing] = await anna.expectCalls('RINGING')
    await anna.expectToHear(700)
    expect(ringing?.answeredAt).toBeUndefined()
    expect(clinic.hears(500)).toBe(false)

    clinic.speak(900)
    clinic.answer()
    await anna.expectCalls('CONNECTED')
    await anna.expectToHear(900)
    await expect.poll(() => clinic.hears(500)).toBe(true)
  })
}
