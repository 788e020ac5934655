import { act, renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { captureException } from '@/core/logging/crash-reports'
import { getGatewayTransport } from '@/core/session/gateway-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { isCurrentUserAvailableForQueues } from './agent-status'
import { useCallQueue, useTimeInAgentStatus } from './use-call-queue'

vi.mock(import('@/core/logging/crash-reports'), async load => ({
  ...(await load()),
  captureException: vi.fn(),
}))

const POLL_MS = 30_000
const LUNCH = { id: 'lunch', name: 'Lunch', availability: 'Away' }
const NO_STATUS = { ...LUNCH, id: '00000000-0000-0000-0000-000000000000' }

let queueStatus = ''
let agentStatus: object | null = null
let gatewayFailure: object | undefined

const respondWith = (read: () => object) => async () => ({ ok: true, status: 200, data: read() })
Object.assign(getLegacyApiClient().getHttpTransport(), { get: respondWith(() => ({ status: queueStatus })) })
const readAgent = respondWith(() => ({ agent_status: agentStatus, updated_at: new Date(0).toISOString() }))
Object.assign(getGatewayTransport(), { get: async () => gatewayFailure ?? readAgent() })

beforeEach(() => {
  vi.useFakeTimers({ now: 62_000 })
  const extension = { id: 1, uuid: 'own', number: '1001', name: 'Anna', type: 'ExtensionLine' }
  const pbx = Object.assign(Object.create(null), { id: 7, uuid: 'pbx' })
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7, pbx, currentUserExtension: extension })
})
afterEach(() => vi.useRealTimers())

it('polls the queues and the custom status while a component is mounted', async () => {
  const { result, unmount } = renderHook(() => ({ ...useCallQueue(), time: useTimeInAgentStatus() }))
  const poll = async (queue: string, agent: object | null) => {
    queueStatus = queue
    agentStatus = agent
    await act(() => vi.advanceTimersByTimeAsync(POLL_MS))
    return result.current
  }
  expect(await poll('Available', LUNCH)).toMatchObject({
    currentAgentStatus: 'IN_QUEUE',
    currentCustomStatus: undefined,
    time: '01:32',
  })
  expect(isCurrentUserAvailableForQueues()).toBe(true)
  expect(await poll('Logged Out', LUNCH)).toMatchObject({
    currentAgentStatus: 'lunch',
    currentCustomStatus: { name: 'Lunch', availability: 'Away' },
    time: '02:02',
  })
  expect(await poll('On Break', NO_STATUS)).toMatchObject({ currentAgentStatus: 'lunch' })
  expect(await poll('Logged Out', NO_STATUS)).toMatchObject({
    currentAgentStatus: 'OUT_OF_QUEUE',
    time: undefined,
  })
  unmount()
  queueStatus = 'Available'
  await vi.advanceTimersByTimeAsync(2 * POLL_MS)
  expect(isCurrentUserAvailableForQueues()).toBe(false)
})

it('drops the status of the former PBX, even if that of the new one is not known', async () => {
  const { result, unmount } = renderHook(useCallQueue)
  queueStatus = 'Logged Out'
  agentStatus = LUNCH
  await act(() => vi.advanceTimersByTimeAsync(POLL_MS))
  expect(result.current.currentAgentStatus).toBe('lunch')
  gatewayFailure = { ok: false, status: 404, problem: 'CLIENT_ERROR' }
  const pbx = Object.assign(Object.create(null), { id: 8, uuid: 'other' })
  const currentUserExtension = { id: 2, uuid: 'there', number: '1001', name: 'Anna', type: 'ExtensionLine' }
  await act(async () => getDefaultStore().set(userSessionDataAtom, { pbxId: 8, pbx, currentUserExtension }))
  expect(result.current).toEqual({ currentAgentStatus: 'OUT_OF_QUEUE', currentCustomStatus: undefined })
  gatewayFailure = undefined
  unmount()
})

it('reports an error of the gateway once, and a network error only if it persists', async () => {
  const countReports = async (failure: object | undefined, polls: number) => {
    gatewayFailure = failure
    await vi.advanceTimersByTimeAsync(polls * POLL_MS)
    return vi.mocked(captureException).mock.calls.length
  }
  const { unmount } = renderHook(useCallQueue)
  await vi.advanceTimersByTimeAsync(0)
  const offline = { ok: false, status: 0, problem: 'NETWORK_ERROR' }
  expect(await countReports(offline, 2)).toBe(0)
  expect(await countReports(undefined, 1)).toBe(0)
  expect(await countReports(offline, 4)).toBe(1)
  expect(await countReports(undefined, 1)).toBe(1)
  expect(await countReports({ ok: false, status: 404, problem: 'CLIENT_ERROR' }, 1)).toBe(1)
  expect(await countReports({ ok: false, status: 500, problem: 'SERVER_ERROR' }, 2)).toBe(2)
  unmount()
})
