import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { clearUserSession, userSessionDataAtom } from '@/core/session/user-session-record'
import {
  assignableRolesQuery,
  removeFromPbx,
  rolesOfUserQuery,
  updateUser,
  userPbxesQuery,
} from './users-queries'

it.each([
  ['a plain list', [{ id: 17, name: 'North' }], [{ id: 17, name: 'North' }]],
  ['older field names', { pbxes: [{ pbx_id: '17', pbx_name: ' ' }] }, [{ id: 17, name: 'PBX 17' }]],
  [
    'a page of results',
    { results: [{ id: 17, name: null, pbx_name: 'North' }, {}] },
    [{ id: 17, name: 'North' }],
  ],
])('reads the PBXs of a user from a response with %s', async (_how, data, pbxes) => {
  const response = { ok: true, status: 200, headers: {}, data }
  Object.assign(getLegacyApiClient().getHttpTransport(), { get: async () => response })
  queryClient.clear()
  expect(await queryClient.fetchQuery(userPbxesQuery(5))).toEqual(pbxes)
})

it('reads the roles from the `roles` field of the response', async () => {
  const response = { ok: true, status: 200, headers: {}, data: { roles: [{ id: 1 }] } }
  Object.assign(getLegacyApiClient().getHttpTransport(), { get: async () => response })
  expect(await queryClient.fetchQuery(assignableRolesQuery())).toEqual([{ id: 1 }])
})

it.each([
  [
    'an array',
    [
      { name: 'clerk', type: 'Fax clerk' },
      { name: '', type: '' },
    ],
  ],
  ['a record', { roles: [{ name: 'clerk', type: 'Fax clerk' }], is_staff: false, is_superuser: false }],
])('reads the roles of a user from %s', async (_form, data) => {
  const response = { ok: true, status: 200, headers: {}, data }
  Object.assign(getLegacyApiClient().getHttpTransport(), { get: async () => response })
  queryClient.clear()
  expect(await queryClient.fetchQuery(rolesOfUserQuery(5))).toEqual([{ name: 'clerk', type: 'Fax clerk' }])
})

it('renames the signed-in user although the response is empty', async () => {
  const response = { ok: true, status: 200, headers: {}, data: null }
  Object.assign(getLegacyApiClient().getHttpTransport(), { patch: async () => response })
  const store = getDefaultStore()
  const sessionUser = { id: '5', first_name: 'Omar', last_name: 'Haddad' }
  store.set(userSessionDataAtom, { pbxId: 7, sessionUser })
  expect(await updateUser(5, { first_name: 'Adam', role: 3 })).toEqual({ first_name: 'Adam' })
  expect(store.get(userSessionDataAtom).sessionUser).toEqual({ ...sessionUser, first_name: 'Adam' })
  clearUserSession()
})

it('reloads the lines of the signed-in user, who gets those of a removed user', async () => {
  const results = [{ id: 31, name: 'Front desk', number: '1001', type: 'ExtensionLine' }]
  const response = { ok: true, status: 200, headers: {}, data: { results } }
  const respond = async () => response
  Object.assign(getLegacyApiClient().getHttpTransport(), { get: respond, delete: respond })
  const store = getDefaultStore()
  store.set(userSessionDataAtom, { pbxId: 7, pbxExtensions: [] })
  await removeFromPbx(7, 23, 24)
  await vi.waitFor(() => expect(store.get(userSessionDataAtom).pbxExtensions).toEqual(results))
  clearUserSession()
})
