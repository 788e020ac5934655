import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/legacy-client'
import { clearUserSession, userSessionDataAtom } from '@/core/session/user-session-record'
import { removeFromPbx, rolesQuery, userPbxesQuery } from './users-queries'

it.each([
  ['bare', [{ id: 17, name: 'North' }], [{ id: 17, name: 'North' }]],
  ['by older names', { pbxes: [{ pbx_id: '17', pbx_name: ' ' }] }, [{ id: 17, name: 'PBX 17' }]],
  ['as a page', { results: [{ id: 17, name: null, pbx_name: 'North' }, {}] }, [{ id: 17, name: 'North' }]],
])('knows the PBXs of somebody that come %s', async (_how, data, pbxes) => {
  const answer = { ok: true, status: 200, headers: {}, data }
  Object.assign(getLegacyApiClient().getHttpTransport(), { get: async () => answer })
  queryClient.clear()
  expect(await queryClient.fetchQuery(userPbxesQuery(5))).toEqual(pbxes)
})

it('takes the list of roles from under its name', async () => {
  const answer = { ok: true, status: 200, headers: {}, data: { roles: [{ id: 1 }] } }
  Object.assign(getLegacyApiClient().getHttpTransport(), { get: async () => answer })
  expect(await queryClient.fetchQuery(rolesQuery())).toEqual([{ id: 1 }])
})

it('loads the lines that the signed-in user takes over from a removed one', async () => {
  const results = [{ id: 31, name: 'Front desk', number: '1001', type: 'ExtensionLine' }]
  const answer = { ok: true, status: 200, headers: {}, data: { results } }
  const respond = async () => answer
  Object.assign(getLegacyApiClient().getHttpTransport(), { get: respond, delete: respond })
  const store = getDefaultStore()
  store.set(userSessionDataAtom, { pbxId: 7, pbxExtensions: [] })
  await removeFromPbx(7, 23, 24)
  await vi.waitFor(() => expect(store.get(userSessionDataAtom).pbxExtensions).toEqual(results))
  clearUserSession()
})
