import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getGatewayTransport } from '@/core/session/gateway-client'
import { getLegacyApiClient } from '@/core/session/legacy-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { agentStatusAtom } from './agent-status'
import { keyOfCustomStatuses } from './agents-queries'
import { changeAgentStatus } from './change-agent'
import { QueueStatus } from './queue-status'

const POLL_MS = 30_000
const AWAY = { ok: false, status: 0, problem: 'NETWORK_ERROR' }
const LUNCH = { id: 'lunch', name: 'Lunch', description: '', availability: 'Away' }

const store = getDefaultStore()
const pbx = Object.assign(Object.create(null), { id: 7, uuid: 'pbx' })
const extension = { id: 1, uuid: 'own', number: '1001', name: 'Anna', type: 'ExtensionLine' }

const succeed = (data: object) => ({ ok: true, status: 200, data })
let readQueue: () => object | Promise<object>
let tellQueue: () => object | Promise<object>
let readGateway: () => object
let tellGateway: () => object | Promise<object>
Object.assign(getLegacyApiClient().getHttpTransport(), {
  get: async () => readQueue(),
  put: async () => tellQueue(),
})
Object.assign(getGatewayTransport(), {
  get: async () => readGateway(),
  patch: async () => tellGateway(),
})

const read = () => store.get(agentStatusAtom).current
const choose = (status: string) => changeAgentStatus({ pbx, extension }, status).catch(() => 'refused')
let stopLooking = () => {}

beforeEach(async () => {
  vi.useFakeTimers()
  readQueue = () => succeed({ status: 'Logged Out' })
  readGateway = () => succeed({ agent_status: null, updated_at: new Date(0).toISOString() })
  tellQueue = tellGateway = () => succeed({})
  queryClient.setQueryData(keyOfCustomStatuses(7), [LUNCH])
  store.set(userSessionDataAtom, { pbxId: 7, pbx, currentUserExtension: extension })
  stopLooking = store.sub(agentStatusAtom, () => {})
  await vi.advanceTimersByTimeAsync(0)
})
afterEach(() => {
  stopLooking()
  queryClient.clear()
  vi.useRealTimers()
})

it('shows a choice at once, and takes no answer for news that was asked for before it', async () => {
  let answerPoll = (_answer: object) => {}
  readQueue = () => new Promise(resolve => (answerPoll = resolve))
  await vi.advanceTimersByTimeAsync(POLL_MS)
  let acceptChange = (_answer: object) => {}
  tellGateway = () => new Promise(resolve => (acceptChange = resolve))
  const change = choose('lunch')
  expect(store.get(agentStatusAtom)).toMatchObject({ current: 'lunch', custom: { name: 'Lunch' } })
  answerPoll(succeed({ status: 'Available' }))
  readQueue = () => succeed({ status: 'Available' })
  await vi.advanceTimersByTimeAsync(2 * POLL_MS)
  expect(read()).toBe('lunch')
  acceptChange(succeed({}))
  await change
  await vi.advanceTimersByTimeAsync(POLL_MS)
  expect(read()).toBe(QueueStatus.InQueue)
})

it('goes back to the truth after a refusal, or to what it was while nobody can tell', async () => {
  tellQueue = () => AWAY
  readQueue = () => AWAY
  await choose(QueueStatus.InQueue)
  await vi.advanceTimersByTimeAsync(0)
  expect(read()).toBe(QueueStatus.OutOfQueue)

  // The queues have taken the agent in, and the gateway has refused.
  tellQueue = () => succeed({})
  tellGateway = () => AWAY
  readQueue = () => succeed({ status: 'Available' })
  await choose(QueueStatus.InQueue)
  await vi.advanceTimersByTimeAsync(0)
  expect(read()).toBe(QueueStatus.InQueue)
})

it('tells whether calls come while only the queues can say it', async () => {
  readGateway = tellGateway = () => AWAY
  readQueue = () => succeed({ status: 'Available' })
  await choose(QueueStatus.InQueue)
  await vi.advanceTimersByTimeAsync(0)
  expect(read()).toBe(QueueStatus.InQueue)
  readQueue = () => succeed({ status: 'Logged Out' })
  await choose('lunch')
  await vi.advanceTimersByTimeAsync(0)
  expect(read()).toBe(QueueStatus.OutOfQueue)

  // Lunch goes on, whoever is away.
  tellGateway = () => succeed({})
  await choose('lunch')
  await vi.advanceTimersByTimeAsync(POLL_MS)
  expect(read()).toBe('lunch')
})

it('says nothing of a line until the services have, and that one without a queue is out of it', async () => {
  readQueue = () => AWAY
  const other = { ...extension, id: 2, uuid: 'other' }
  store.set(userSessionDataAtom, session => ({ ...session, currentUserExtension: other }))
  await vi.advanceTimersByTimeAsync(POLL_MS)
  expect(read()).toBeUndefined()
  readQueue = () => ({ ok: false, status: 404, problem: 'CLIENT_ERROR' })
  await vi.advanceTimersByTimeAsync(POLL_MS)
  expect(read()).toBe(QueueStatus.OutOfQueue)
})

it('starts the clock now when the gateway sends no time, and lets it run on', async () => {
  readQueue = () => succeed({ status: 'Available' })
  readGateway = () => succeed({ agent_status: null, updated_at: null })
  await vi.advanceTimersByTimeAsync(POLL_MS)
  const { since } = store.get(agentStatusAtom)
  expect(since).toEqual(new Date())
  await vi.advanceTimersByTimeAsync(POLL_MS)
  expect(store.get(agentStatusAtom).since).toEqual(since)
})
