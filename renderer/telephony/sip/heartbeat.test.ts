import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { SipHeartbeat } from './heartbeat'

const BEAT_MS = 15_000
const PATIENCE_MS = 10_000
const PATIENCE_IN_CALL_MS = 50_000

beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

type Answer = (send: (data: string) => void) => void

function connect(answer: Answer, isInCall = () => false, answerOptions: Answer = () => {}) {
  const ws = Object.assign(new EventTarget(), { readyState: 1 })
  const tell = (data: string) => ws.dispatchEvent(new MessageEvent('message', { data }))
  const onSilence = vi.fn()
  const socket: Pick<WebSocket, 'addEventListener'> = ws
  const heartbeat = new SipHeartbeat(
    { ws: socket, send: async () => answer(tell), sendOptions: () => answerOptions(tell) },
    isInCall,
    onSilence,
  )
  return { heartbeat, onSilence, tell }
}

it('reports a connection that no longer responds', async () => {
  let isAlive = true
  const { heartbeat, onSilence } = connect(tell => isAlive && tell('\r\n'))
  await vi.advanceTimersByTimeAsync(4 * BEAT_MS)
  expect(onSilence).not.toHaveBeenCalled()
  isAlive = false
  heartbeat.ask()
  await vi.advanceTimersByTimeAsync(PATIENCE_MS)
  expect(onSilence).toHaveBeenCalledOnce()
  heartbeat.stop()
})

it('sends OPTIONS to a server that ignores pings, and reports when it no longer responds', async () => {
  let isAlive = true
  const respond = (tell: (data: string) => void) =>
    isAlive && tell('SIP/2.0 501 Not Implemented\r\nCSeq: 1 OPTIONS\r\n\r\n')
  const { heartbeat, onSilence } = connect(
    () => {},
    () => false,
    respond,
  )
  await vi.advanceTimersByTimeAsync(4 * BEAT_MS)
  expect(onSilence).not.toHaveBeenCalled()
  isAlive = false
  await vi.advanceTimersByTimeAsync(BEAT_MS + PATIENCE_MS)
  expect(onSilence).toHaveBeenCalled()
  heartbeat.stop()
})

it('waits longer during a call', async () => {
  let [isAlive, isInCall] = [true, true]
  const { heartbeat, onSilence } = connect(
    tell => isAlive && tell('\r\n'),
    () => isInCall,
  )
  await vi.advanceTimersByTimeAsync(BEAT_MS)
  isAlive = false
  heartbeat.ask()
  await vi.advanceTimersByTimeAsync(PATIENCE_IN_CALL_MS - 1)
  expect(onSilence).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(onSilence).toHaveBeenCalledOnce()
  heartbeat.ask()
  isInCall = false
  await vi.advanceTimersByTimeAsync(PATIENCE_MS)
  expect(onSilence).toHaveBeenCalledTimes(2)
  heartbeat.stop()
})

it('does not report a connection that has never responded, or that receives other messages', async () => {
  const mute = connect(() => {})
  const busy = connect(tell => tell('SIP/2.0 200 OK'))
  await vi.advanceTimersByTimeAsync(4 * BEAT_MS)
  expect(mute.onSilence).not.toHaveBeenCalled()
  expect(busy.onSilence).not.toHaveBeenCalled()
  mute.heartbeat.stop()
  busy.heartbeat.stop()
})
