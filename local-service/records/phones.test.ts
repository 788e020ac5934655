import { afterAll, beforeAll, expect, it } from 'vitest'
import { sendRequestAs } from '../send-request-as'
import { type LocalService, startLocalService } from '../service'

let service: LocalService

beforeAll(async () => {
  service = await startLocalService()
})
afterAll(() => service.stop())

const GATEWAY = '/call-center-user-agents/v1/pbxes/bbbbbbbb-0000-4000-8000-000000000007/user-agents'
const ANNAS_LINE = 'eeeeeeee-0000-4000-8000-000000001001'
const LUNCH = 'dddddddd-0000-4000-8000-000000000001'

it('returns the password of an extension only to its user, and no server without a PBX', async () => {
  const path = '/extensions/1001/sip-connection-info/'
  expect(await sendRequestAs(service, 'anna', 'GET', path)).toMatchObject({
    username: ANNAS_LINE,
    registration_servers: [],
  })
  expect(await sendRequestAs(service, 'jose', 'GET', path)).toBe(404)
})

it('stores the state of an agent in the queues and in the gateway', async () => {
  const queue = '/app/v1/extensions/1001/call-queues'
  expect(await sendRequestAs(service, 'anna', 'GET', `${queue}/agent/`)).toEqual({ status: 'Logged Out' })
  expect(await sendRequestAs(service, 'anna', 'PUT', `${queue}/log-in/`)).toBe(204)
  expect(await sendRequestAs(service, 'jose', 'GET', `${queue}/agent/`)).toEqual({ status: 'Available' })
  expect(await sendRequestAs(service, 'otto', 'PUT', '/extensions/1009/call-queues/log-in/')).toBe(404)

  const agent = `${GATEWAY}/${ANNAS_LINE}`
  expect(await sendRequestAs(service, 'anna', 'GET', agent)).toMatchObject({
    user_id: 1,
    agent_status: null,
    logged_in: false,
  })
  await sendRequestAs(service, 'anna', 'PATCH', agent, { agent_status_id: LUNCH, logged_in: false })
  expect(await sendRequestAs(service, 'jose', 'GET', agent)).toMatchObject({
    agent_status: { name: 'Lunch', availability: 'Away' },
  })
  expect(
    await sendRequestAs(service, 'anna', 'PATCH', agent, { agent_status_id: 'nap', logged_in: false }),
  ).toBe(400)
})

it('reports the status of a desk phone call to users of its PBX', async () => {
  const call = service.realtime.ring('anna')
  const path = `/app/v1/calls/${call.uuid}/`
  call.answer()
  expect(await sendRequestAs(service, 'anna', 'GET', path)).toEqual({ status: 'in-progress' })
  expect(await sendRequestAs(service, 'otto', 'GET', path)).toBe(404)
  call.hangUp()
  expect(await sendRequestAs(service, 'anna', 'GET', path)).toEqual({ status: 'completed' })
})
