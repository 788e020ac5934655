import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import type { ApiResponse } from '@/core/http/api-response'
import type { ApiTransport } from '@/core/http/transport'
import { createApiFamilies } from '@/core/service/api-families'
import { removeCall, upsertCall } from '../calls/call-list'
import type { SipClientEvents } from '../sip/sip-client'
import { sipInstanceAtom, sipRegistrationErrorAtom, sipRegistrationStateAtom } from '../sip/sip-state'
import { PhoneConnection } from './phone-connection'

/** Mocks the SIP client. */
class FakeClient {
  isUp = false
  isDisposed = false
  isTalking = false
  registrations = 0

  constructor(
    readonly options: { connectionInfo: { password: string } },
    readonly events: SipClientEvents,
  ) {
    clients.push(this)
  }

  isConnected = () => this.isUp
  dispose = async () => {
    this.isDisposed = true
    this.isUp = false
  }
  register = () => {
    this.registrations++
  }
  checkConnection = vi.fn()
  reconnect = vi.fn()

  succeed(): void {
    this.isUp = true
    this.events.onTransportConnected()
    this.events.onRegistrationChange('Registered')
  }
  lose(): void {
    this.isUp = false
    this.events.onTransportDisconnected(new Error('gone'))
  }
}

const clients: FakeClient[] = []
vi.mock('../sip/sip-client', () => ({ SipClient: FakeClient }))

const INFO = { domain: 'd', display_name: 'Anna', username: 'u', password: 'old' }
const MINUTE_MS = 60_000

const store = getDefaultStore()

let response: ApiResponse<unknown>
let connection: PhoneConnection
let onReplaced: ReturnType<typeof vi.fn<() => void>>

const respondWithPassword = (password: string) => {
  const data = { ...INFO, password, registration_servers: [{ sip_host: 'pbx', sip_port: 5060 }] }
  response = { ok: true, status: 200, data }
}
const fail = (status: number) => {
  response = { ok: false, status, data: null, problem: 'SERVER_ERROR' }
}
const latest = () => {
  const client = clients.at(-1)
  if (!client) throw new Error('No client was made.')
  return client
}
/** Runs pending promises and timers without a delay. */
const runPending = () => vi.advanceTimersByTimeAsync(1)

beforeEach(async () => {
  vi.useFakeTimers()
  vi.spyOn(Math, 'random').mockReturnValue(1)
  respondWithPassword('old')
  const respond = async () => response
  // Every request gets the same response.
  const transport: ApiTransport = Object.assign(Object.create(null), { get: respond, post: respond })
  onReplaced = vi.fn<() => void>()
  const ignore = () => {}
  connection = new PhoneConnection({
    api: createApiFamilies(transport),
    extensionId: 1,
    microphone: { open: async () => {}, copy: () => Object.create(null) },
    callEvents: {
      onInvite: ignore,
      onCallStateChange: ignore,
      onCallProgress: ignore,
      onPresenceChange: ignore,
    },
    onReplaced,
  })
  await vi.dynamicImportSettled()
  await runPending()
})
afterEach(() => {
  connection.close()
  clients.length = 0
  removeCall('a')
  queryClient.clear()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

it('reconnects immediately, and then retries with increasing delays until it succeeds', async () => {
  latest().succeed()
  expect(store.get(sipRegistrationStateAtom)).toBe('Registered')
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  latest().lose()
  expect(store.get(sipRegistrationStateAtom)).toBe('Unregistered')
  const attempts: number[] = []
  const lostAt = Date.now()
  for (
    let previousCount = clients.length;
    Date.now() - lostAt < 3 * MINUTE_MS;
    await vi.advanceTimersByTimeAsync(250)
  ) {
    if (clients.length === previousCount) continue
    previousCount = clients.length
    attempts.push(Math.round((Date.now() - lostAt) / 1000))
    latest().lose()
  }
  expect(attempts).toEqual([0, 2, 6, 14, 30, 60, 90, 120, 150])
  expect(clients.slice(1).every(client => client.isDisposed)).toBe(true)
  await vi.advanceTimersByTimeAsync(MINUTE_MS / 2)
  latest().succeed()
  expect(store.get(sipRegistrationStateAtom)).toBe('Registered')
  expect(store.get(sipRegistrationErrorAtom)).toBeNull()
})

it('keeps the old client until the next one is connected', async () => {
  latest().succeed()
  const [first] = clients
  first?.lose()
  await vi.advanceTimersByTimeAsync(2_000)
  expect(clients).toHaveLength(2)
  expect(first?.isDisposed).toBe(false)
  expect(store.get(sipInstanceAtom)).toBe(first)
  onReplaced.mockClear()
  latest().succeed()
  expect(first?.isDisposed).toBe(true)
  expect(store.get(sipInstanceAtom)).toBe(latest())
  expect(onReplaced).toHaveBeenCalledOnce()
})

it('reconnects a client with a connected call instead of replacing it', async () => {
  latest().succeed()
  const [client] = clients
  if (!client) throw new Error('No client was made.')
  client.isTalking = true
  client.lose()
  await vi.advanceTimersByTimeAsync(2_000)
  client.lose()
  await vi.advanceTimersByTimeAsync(4_000)
  expect(client.reconnect).toHaveBeenCalledTimes(2)
  client.succeed()
  expect([clients.length, client.isDisposed]).toEqual([1, false])
  expect(store.get(sipRegistrationStateAtom)).toBe('Registered')
  client.lose()
  client.isTalking = false
  await vi.advanceTimersByTimeAsync(8_000)
  expect(clients).toHaveLength(2)
})

it('registers again after a rejection without ending the current call', async () => {
  latest().succeed()
  const rest = { isOnHold: false, isMuted: false, callSource: 'softphone', direction: 'inbound' } as const
  upsertCall({ callUuid: 'a', status: 'CONNECTED', number: '1', name: null, startTime: null, ...rest })
  for (const reason of ['Forbidden', 'Forbidden again']) {
    latest().events.onRegistrationChange('Unregistered')
    latest().events.onRegistrationRejected(new Error(reason))
    expect(store.get(sipRegistrationErrorAtom)?.message).toBe(reason)
    await vi.advanceTimersByTimeAsync(4_000)
  }
  expect(clients).toHaveLength(1)
  expect(latest().registrations).toBe(2)
  removeCall('a')
  latest().events.onRegistrationRejected(new Error('Forbidden'))
  respondWithPassword('new')
  await vi.advanceTimersByTimeAsync(8_000)
  expect(latest().options.connectionInfo.password).toBe('new')
})

it('reconnects immediately when the network is back, but only checks an open connection', async () => {
  latest().lose()
  await vi.advanceTimersByTimeAsync(2_000)
  latest().lose()
  window.dispatchEvent(new Event('online'))
  await runPending()
  expect(clients).toHaveLength(3)
  latest().succeed()
  window.dispatchEvent(new Event('online'))
  await runPending()
  expect(clients).toHaveLength(3)
  expect(latest().checkConnection).toHaveBeenCalledOnce()
})

it('uses the last known credentials while the service is unavailable, but not if it rejects the request', async () => {
  latest().succeed()
  fail(503)
  latest().lose()
  await vi.advanceTimersByTimeAsync(2_000)
  expect(clients).toHaveLength(2)
  fail(403)
  latest().lose()
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  expect(clients).toHaveLength(2)
  respondWithPassword('old')
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  expect(clients).toHaveLength(3)
})
