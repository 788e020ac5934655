import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { getGatewayTransport } from '@/core/session/gateway-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { changeAgentStatus } from './change-agent'
import { QueueStatus } from './queue-status'

const AGENT = { pbx: { id: 7, uuid: 'pbx' }, extension: { id: 1, uuid: 'own' } }
const SUCCESS = { ok: true, status: 200, data: null }

let sentRequests: string[] = []
/** The next responses. When they are used up, all requests succeed. */
let responses: (object | Promise<object>)[] = []
const respond = async () => ({ ...SUCCESS, ...(await responses.shift()) })

Object.assign(getLegacyApiClient().getHttpTransport(), {
  put: (path: string) => {
    sentRequests.push(path.split('/').at(-2) ?? '')
    return respond()
  },
})
Object.assign(getGatewayTransport(), {
  patch: (_path: string, body: { agent_status_id: string | null; logged_in: boolean }) => {
    sentRequests.push(`${body.agent_status_id} ${body.logged_in}`)
    return respond()
  },
})
const fail = (status: number) => ({ ok: false, status, problem: 'CLIENT_ERROR' })

beforeEach(() => {
  vi.useFakeTimers()
  sentRequests = []
  responses = []
})
afterEach(() => vi.useRealTimers())

it('updates the queues first, and the gateway only if they have accepted the change', async () => {
  for (const { status, queues = 200, requests } of [
    { status: QueueStatus.InQueue, requests: ['log-in', 'null true'] },
    { status: QueueStatus.Offline, requests: ['log-out', 'null false'] },
    { status: 'lunch', requests: ['log-out', 'lunch false'] },
    { status: QueueStatus.InQueue, queues: 404, requests: ['log-in'] },
    { status: QueueStatus.Offline, queues: 404, requests: ['log-out'] },
    // An extension that is being left may not be in any queue.
    { status: QueueStatus.OutOfQueue, queues: 404, requests: ['log-out', 'null false'] },
    { status: QueueStatus.OutOfQueue, queues: 500, requests: ['log-out'] },
  ]) {
    sentRequests = []
    responses = queues === 200 ? [] : [fail(queues)]
    const isDone = await changeAgentStatus(AGENT, status).catch(failure => failure.status)
    expect({ status, requests: sentRequests, isDone }).toEqual({
      status,
      requests,
      isDone: requests.length > 1 ? true : queues,
    })
  }
})

it('applies only the last of several quick changes, and reports no errors of the others', async () => {
  let rejectRequest = (_response: object) => {}
  responses = [new Promise(resolve => (rejectRequest = resolve))]
  const first = changeAgentStatus(AGENT, QueueStatus.InQueue, { retries: 3 })
  await vi.advanceTimersByTimeAsync(0)
  const changes = [first, ...['paperwork', 'lunch'].map(status => changeAgentStatus(AGENT, status))]
  await vi.advanceTimersByTimeAsync(0)
  expect(sentRequests).toEqual(['log-in'])
  rejectRequest(fail(500))
  expect(await Promise.all(changes)).toEqual([false, false, true])
  expect(sentRequests).toEqual(['log-in', 'log-out', 'lunch false'])
})

it('retries a failed request to the queues, but not a rejected one', async () => {
  responses = [fail(500), fail(500)]
  const change = changeAgentStatus(AGENT, QueueStatus.InQueue, { retries: 2 })
  await vi.runAllTimersAsync()
  expect(await change).toBe(true)
  expect(sentRequests).toEqual(['log-in', 'log-in', 'log-in', 'null true'])
  responses = [fail(404)]
  await expect(changeAgentStatus(AGENT, QueueStatus.InQueue, { retries: 2 })).rejects.toMatchObject({
    status: 404,
  })
})

it('succeeds in leaving an extension once the queues respond, even if the gateway fails', async () => {
  responses = [fail(404), fail(503)]
  expect(await changeAgentStatus(AGENT, QueueStatus.OutOfQueue)).toBe(true)
  responses = [{}, fail(503)]
  await expect(changeAgentStatus(AGENT, QueueStatus.Offline)).rejects.toMatchObject({ status: 503 })
})
