/*
 * Sends HTTP requests as different users to one service that is started once and shared by the
 * tests. State therefore carries over from request to request, and the order within the agent test
 * matters.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { type LocalService, startLocalService } from './service'

let service: LocalService

beforeAll(async () => {
  service = await startLocalService()
})
afterAll(() => service.stop())

const GATEWAY = '/call-center-user-agents/v1/pbxes/bbbbbbbb-0000-4000-8000-000000000007/user-agents'
const ANNAS_LINE = 'eeeeeeee-0000-4000-8000-000000001001'
const LUNCH = 'dddddddd-0000-4000-8000-000000000001'

/**
 * Signs in anew for each request. Resolves to the parsed body for 200 and to the bare status
 * otherwise, so a test can compare either directly.
 */
async function ask(username: string, method: string, path: string, body?: object) {
  const response = await fetch(service.apiUrl + path, {
    method,
    headers: {
      Authorization: `Bearer ${service.people.signIn(username).access}`,
      'Content-Type': 'application/json',
    },
    ...(body && { body: JSON.stringify(body) }),
  })
  return response.status === 200 ? response.json() : response.status
}

it('gives the password of a line to its own user only, and no server without a PBX', async () => {
  const path = '/extensions/1001/sip-connection-info/'
  expect(await ask('anna', 'GET', path)).toMatchObject({ username: ANNAS_LINE, registration_servers: [] })
  expect(await ask('jose', 'GET', path)).toBe(404)
})

it('keeps an agent’s state in the queues and at the gateway', async () => {
  const queue = '/app/v1/extensions/1001/call-queues'
  expect(await ask('anna', 'GET', `${queue}/agent/`)).toEqual({ status: 'Logged Out' })
  expect(await ask('anna', 'PUT', `${queue}/log-in/`)).toBe(204)
  // José reads the status that Anna has just set, so it belongs to the extension and not to the
  // requesting user.
  expect(await ask('jose', 'GET', `${queue}/agent/`)).toEqual({ status: 'Available' })
  expect(await ask('otto', 'PUT', '/extensions/1009/call-queues/log-in/')).toBe(404)

  const agent = `${GATEWAY}/${ANNAS_LINE}`
  // The log-in to the queues above has not changed `logged_in` here: the gateway keeps its own
  // state.
  expect(await ask('anna', 'GET', agent)).toMatchObject({ user_id: 1, agent_status: null, logged_in: false })
  await ask('anna', 'PATCH', agent, { agent_status_id: LUNCH, logged_in: false })
  expect(await ask('jose', 'GET', agent)).toMatchObject({
    agent_status: { name: 'Lunch', availability: 'Away' },
  })
  // An unknown status id is refused with 400.
  expect(await ask('anna', 'PATCH', agent, { agent_status_id: 'nap', logged_in: false })).toBe(400)
})
