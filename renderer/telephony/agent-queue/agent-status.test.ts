import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getGatewayTransport } from '@/core/session/gateway-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { ownAgentStatusAtom } from './agent-status'
import { getCustomStatusesQueryKey } from './agents-queries'
import { changeAgentStatus } from './change-agent'
import { QueueStatus } from './queue-status'

const POLL_MS = 30_000
const UNAVAILABLE = { ok: false, status: 0, problem: 'NETWORK_ERROR' }
const LUNCH = { id: 'lunch', name: 'Lunch', description: '', availability: 'Away' }

const store = getDefaultStore()
const pbx = Object.assign(Object.create(null), { id: 7, uuid: 'pbx' })
const extension = { id: 1, uuid: 'own', number: '1001', name: 'Anna', type: 'ExtensionLine' }

const succeed = (data: object) => ({ ok: true, status: 200, data })
let readQueue: () => object | Promise<object>
let changeQueue: () => object | Promise<object>
let readGateway: () => object
let changeGateway: () => object | Promise<object>
Object.assign(getLegacyApiClient().getHttpTransport(), {
  get: async () => readQueue(),
  put: async () => changeQueue(),
})
Object.assign(getGatewayTransport(), {
  get: async () => readGateway(),
  patch: async () => changeGateway(),
})

const read = () => store.get(ownAgentStatusAtom).current
const changeStatus = (status: string) => changeAgentStatus({ pbx, extension }, status).catch(() => 'rejected')
let unsubscribe = () => {}

beforeEach(async () => {
  vi.useFakeTimers()
  readQueue = () => succeed({ status: 'Logged Out' })
  readGateway = () => succeed({ agent_status: null, updated_at: new Date(0).toISOString() })
  changeQueue = changeGateway = () => succeed({})
  queryClient.setQueryData(getCustomStatusesQueryKey(7), [LUNCH])
  store.set(userSessionDataAtom, { pbxId: 7, pbx, currentUserExtension: extension })
  unsubscribe = store.sub(ownAgentStatusAtom, () => {})
  await vi.advanceTimersByTimeAsync(0)
})
afterEach(() => {
  unsubscribe()
  queryClient.clear()
  vi.useRealTimers()
})

it('shows the selected status immediately, and ignores responses to earlier requests', async () => {
  let respondToPoll = (_response: object) => {}
  readQueue = () => new Promise(resolve => (respondToPoll = resolve))
  await vi.advanceTimersByTimeAsync(POLL_MS)
  let acceptChange = (_response: object) => {}
  changeGateway = () => new Promise(resolve => (acceptChange = resolve))
  const change = changeStatus('lunch')
  expect(store.get(ownAgentStatusAtom)).toMatchObject({ current: 'lunch', custom: { name: 'Lunch' } })
  respondToPoll(succeed({ status: 'Available' }))
  readQueue = () => succeed({ status: 'Available' })
  await vi.advanceTimersByTimeAsync(2 * POLL_MS)
  expect(read()).toBe('lunch')
  acceptChange(succeed({}))
  await change
  await vi.advanceTimersByTimeAsync(POLL_MS)
  expect(read()).toBe(QueueStatus.InQueue)
})

it('returns to the reported status after a failed change, or to the former one during an outage', async () => {
  changeQueue = () => UNAVAILABLE
  readQueue = () => UNAVAILABLE
  await changeStatus(QueueStatus.InQueue)
  await vi.advanceTimersByTimeAsync(0)
  expect(read()).toBe(QueueStatus.OutOfQueue)

  // The queues have accepted the agent, but the gateway has rejected the change.
  changeQueue = () => succeed({})
  changeGateway = () => UNAVAILABLE
  readQueue = () => succeed({ status: 'Available' })
  await changeStatus(QueueStatus.InQueue)
  await vi.advanceTimersByTimeAsync(0)
  expect(read()).toBe(QueueStatus.InQueue)
})

it('shows whether the agent receives calls while only the queues respond', async () => {
  readGateway = changeGateway = () => UNAVAILABLE
  readQueue = () => succeed({ status: 'Available' })
  await changeStatus(QueueStatus.InQueue)
  await vi.advanceTimersByTimeAsync(0)
  expect(read()).toBe(QueueStatus.InQueue)
  readQueue = () => succeed({ status: 'Logged Out' })
  await changeStatus('lunch')
  await vi.advanceTimersByTimeAsync(0)
  expect(read()).toBe(QueueStatus.OutOfQueue)

  // The gateway accepts the change, but doesn't respond to the next polls. The custom status stays.
  changeGateway = () => succeed({})
  await changeStatus('lunch')
  await vi.advanceTimersByTimeAsync(POLL_MS)
  expect(read()).toBe('lunch')
})

it('has no status until the services respond, and is out of the queue for an extension without queues', async () => {
  readQueue = () => UNAVAILABLE
  const otherExtension = { ...extension, id: 2, uuid: 'other' }
  store.set(userSessionDataAtom, session => ({ ...session, currentUserExtension: otherExtension }))
  await vi.advanceTimersByTimeAsync(POLL_MS)
  expect(read()).toBeUndefined()
  readQueue = () => ({ ok: false, status: 404, problem: 'CLIENT_ERROR' })
  await vi.advanceTimersByTimeAsync(POLL_MS)
  expect(read()).toBe(QueueStatus.OutOfQueue)
})

it('starts the timer now if the gateway sends no time, and continues it at the next poll', async () => {
  readQueue = () => succeed({ status: 'Available' })
  readGateway = () => succeed({ agent_status: null, updated_at: null })
  await vi.advanceTimersByTimeAsync(POLL_MS)
  const { since } = store.get(ownAgentStatusAtom)
  expect(since).toEqual(new Date())
  await vi.advanceTimersByTimeAsync(POLL_MS)
  expect(store.get(ownAgentStatusAtom).since).toEqual(since)
})
