import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { Logger } from '@/core/logging/logger'
import { getGatewayTransport } from '@/core/session/gateway-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { changeAppSettings } from '@/core/settings/stored-settings'
import { leaveQueuesBeforeSignOut } from './leave-queues'

const SUCCESS = { ok: true, status: 200, data: null }
const line = (id: number) => ({ id, uuid: `${id}`, number: '', name: '', type: 'ExtensionLine' })
const createPbx = (id: number, agent_statuses: boolean) =>
  Object.assign(Object.create(null), { id, uuid: `pbx-${id}`, features: { agent_statuses } })

/** The PBXs that aren't open, with the lines that the user has there now. */
const otherPbxs = new Map([
  [8, { pbx: createPbx(8, true), lines: [line(80)] }],
  [9, { pbx: createPbx(9, false), lines: [line(90)] }],
  [10, { pbx: createPbx(10, true), lines: [line(101)] }],
])

it('leaves the queues of all PBXs on which the user can join them again', async () => {
  vi.spyOn(Logger.prototype, 'warn').mockImplementation(() => {})
  const left: string[] = []
  Object.assign(getLegacyApiClient().getHttpTransport(), {
    put: async (path: string) => {
      left.push(path)
      return SUCCESS
    },
    get: async (path: string) => {
      const record = otherPbxs.get(Number(/(?:pbxes\/|pbx_id=)(\d+)/.exec(path)?.[1]))
      if (!record) return { ok: false, status: 403, problem: 'CLIENT_ERROR' }
      const page = { count: 1, next: null, previous: null, results: record.lines }
      return { ...SUCCESS, data: path.includes('pbxes/') ? record.pbx : page }
    },
  })
  Object.assign(getGatewayTransport(), { patch: async () => SUCCESS })
  const lines = { 7: line(70), 8: line(80), 9: line(90), 10: line(100), 11: line(110) }
  const session = { pbxId: 7, pbx: createPbx(7, false), currentUserExtensions: lines }
  getDefaultStore().set(userSessionDataAtom, session)
  await leaveQueuesBeforeSignOut()
  expect(left).toEqual([])

  changeAppSettings('callCenter', { isEnabled: true })
  await leaveQueuesBeforeSignOut()
  expect(left).toEqual(['/app/v1/extensions/80/call-queues/log-out/'])
  getDefaultStore().set(userSessionDataAtom, { ...session, agentStatusesEnabled: true })
  await leaveQueuesBeforeSignOut()
  expect(left.slice(1).sort()).toEqual([
    '/app/v1/extensions/70/call-queues/log-out/',
    '/app/v1/extensions/80/call-queues/log-out/',
  ])
  changeAppSettings('callCenter', { isEnabled: false })
})

it('leaves a queue although the first request fails, and tries again at the next sign-out if both fail', async () => {
  vi.spyOn(Logger.prototype, 'warn').mockImplementation(() => {})
  const put = vi.fn().mockResolvedValue(SUCCESS)
  const failOnce = (status: number) =>
    put.mockResolvedValueOnce({ ok: false, status, problem: 'SERVER_ERROR' })
  const countRequests = async () => {
    put.mockClear()
    await leaveQueuesBeforeSignOut()
    return put.mock.calls.length
  }
  Object.assign(getLegacyApiClient().getHttpTransport(), { put })
  const session = { pbxId: 7, pbx: createPbx(7, true), agentStatusesEnabled: true }
  getDefaultStore().set(userSessionDataAtom, { ...session, currentUserExtensions: { 7: line(70) } })
  changeAppSettings('callCenter', { isEnabled: true })
  failOnce(503)
  expect(await countRequests()).toBe(2)

  failOnce(403)
  expect(await countRequests()).toBe(1)
  changeAppSettings('callCenter', { isEnabled: false })
  expect(await countRequests()).toBe(1)
  expect(await countRequests()).toBe(0)
})
