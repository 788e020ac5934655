import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { SipHeartbeat } from './heartbeat'

const INTERVAL_MS = 15_000
const TIMEOUT_MS = 10_000
const TIMEOUT_IN_CALL_MS = 50_000

beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

type Responder = (send: (data: string) => void) => void

function connect(answerPing: Responder, isInCall = () => false, answerOptions: Responder = () => {}) {
  const ws = Object.assign(new EventTarget(), { readyState: 1 })
  const receive = (data: string) => ws.dispatchEvent(new MessageEvent('message', { data }))
  const onSilence = vi.fn()
  const socket: Pick<WebSocket, 'addEventListener'> = ws
  const heartbeat = new SipHeartbeat(
    {
      ws: socket,
      send: async () => answerPing(receive),
      sendOptions: () => answerOptions(receive),
      register: () => {},
    },
    isInCall,
    onSilence,
  )
  return { heartbeat, onSilence, receive }
}

it('reports a connection that no longer responds', async () => {
  let isAlive = true
  const { heartbeat, onSilence } = connect(receive => isAlive && receive('\r\n'))
  await vi.advanceTimersByTimeAsync(4 * INTERVAL_MS)
  expect(onSilence).not.toHaveBeenCalled()
  isAlive = false
  heartbeat.sendPing()
  await vi.advanceTimersByTimeAsync(TIMEOUT_MS)
  expect(onSilence).toHaveBeenCalledOnce()
  heartbeat.stop()
})

it('reports a connection that is lost soon after it was opened', async () => {
  let isAlive = true
  const { heartbeat, onSilence } = connect(receive => isAlive && receive('\r\n'))
  await vi.advanceTimersByTimeAsync(1_000)
  isAlive = false
  await vi.advanceTimersByTimeAsync(INTERVAL_MS + TIMEOUT_MS)
  expect(onSilence).toHaveBeenCalledOnce()
  heartbeat.stop()
})

it('sends OPTIONS to a server that ignores pings, and reports when it no longer responds', async () => {
  let isAlive = true
  const respond = (receive: (data: string) => void) =>
    isAlive && receive('SIP/2.0 501 Not Implemented\r\nCSeq: 1 OPTIONS\r\n\r\n')
  const { heartbeat, onSilence } = connect(
    () => {},
    () => false,
    respond,
  )
  await vi.advanceTimersByTimeAsync(4 * INTERVAL_MS)
  expect(onSilence).not.toHaveBeenCalled()
  isAlive = false
  await vi.advanceTimersByTimeAsync(INTERVAL_MS + TIMEOUT_MS)
  expect(onSilence).toHaveBeenCalled()
  heartbeat.stop()
})

it('waits longer during a call, unless the user is waiting for the PBX', async () => {
  let [isAlive, isInCall] = [true, true]
  const { heartbeat, onSilence } = connect(
    receive => isAlive && receive('\r\n'),
    () => isInCall,
  )
  await vi.advanceTimersByTimeAsync(INTERVAL_MS)
  isAlive = false
  heartbeat.sendPing()
  await vi.advanceTimersByTimeAsync(TIMEOUT_IN_CALL_MS - 1)
  expect(onSilence).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(onSilence).toHaveBeenCalledOnce()
  // The user dials, hears nothing, and dials again.
  heartbeat.sendPing(true)
  await vi.advanceTimersByTimeAsync(TIMEOUT_MS - 1)
  heartbeat.sendPing(true)
  await vi.advanceTimersByTimeAsync(1)
  expect(onSilence).toHaveBeenCalledTimes(2)
  heartbeat.sendPing()
  isInCall = false
  await vi.advanceTimersByTimeAsync(TIMEOUT_MS)
  expect(onSilence).toHaveBeenCalledTimes(3)
  heartbeat.stop()
})

it('waits no longer than usual if the computer was asleep during a call', async () => {
  let isAlive = true
  const { heartbeat, onSilence } = connect(
    receive => isAlive && receive('\r\n'),
    () => true,
  )
  await vi.advanceTimersByTimeAsync(INTERVAL_MS)
  isAlive = false
  heartbeat.sendPing()
  await vi.advanceTimersByTimeAsync(TIMEOUT_MS / 2)
  // While a computer sleeps, its clock continues but timers don't.
  vi.setSystemTime(Date.now() + 9 * 3_600_000)
  await vi.advanceTimersByTimeAsync(INTERVAL_MS + TIMEOUT_MS)
  expect(onSilence).toHaveBeenCalledOnce()
  heartbeat.stop()
})

it('does not report a connection that has never responded, or that receives other messages', async () => {
  const silent = connect(() => {})
  const busy = connect(receive => receive('SIP/2.0 200 OK'))
  await vi.advanceTimersByTimeAsync(4 * INTERVAL_MS)
  expect(silent.onSilence).not.toHaveBeenCalled()
  expect(busy.onSilence).not.toHaveBeenCalled()
  silent.heartbeat.stop()
  busy.heartbeat.stop()
})
