import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { extensionsQuery } from '@/core/records/extensions'
import { getLegacyApiClient } from '@/core/session/legacy-client'
import { clearUserSession, userSessionDataAtom } from '@/core/session/user-session-record'
import { devicesQuery } from '../devices/device-queries'
import { removeFromPbx, userQuery } from '../users/users-queries'
import { changeExtensions } from './change-extensions'
import { lineProfilesQuery } from './forms/line/line-queries'

const PBX = 7
const OMAR = 23
const answer = { ok: true, status: 200, headers: {}, data: {} } as const

it('has people, their lines and their phones known anew when one of them changes', async () => {
  Object.assign(getLegacyApiClient().getHttpTransport(), { delete: async () => answer })
  const account = userQuery(OMAR).queryKey
  const phones = devicesQuery(PBX, {}).queryKey
  const others = [extensionsQuery(PBX, {}), { queryKey: phones }, lineProfilesQuery(PBX)]
  const know = () => {
    for (const queryKey of [account, ...others.map(query => query.queryKey)])
      queryClient.setQueryData(queryKey, {})
  }
  const isOutdated = (queryKey: readonly unknown[]) => queryClient.getQueryState(queryKey)?.isInvalidated

  know()
  await removeFromPbx(PBX, OMAR, 24)
  expect(others.map(({ queryKey }) => isOutdated(queryKey))).toEqual([true, true, true])

  know()
  await changeExtensions(PBX, Promise.resolve(answer))
  expect([account, phones].map(isOutdated)).toEqual([true, true])
})

it.each([
  ['is changed', () => changeExtensions(PBX, Promise.resolve(answer))],
  ['is left by a colleague', () => removeFromPbx(PBX, OMAR, 24)],
])('offers the web phone a line of the user that %s', async (_what, change) => {
  const results = [{ id: 31, name: 'Front desk', number: '1001' }]
  Object.assign(getLegacyApiClient().getHttpTransport(), {
    delete: async () => answer,
    get: async () => ({ ...answer, data: { results } }),
  })
  const store = getDefaultStore()
  store.set(userSessionDataAtom, { pbxId: PBX, pbxExtensions: [] })
  await change()
  await vi.waitFor(() => expect(store.get(userSessionDataAtom).pbxExtensions).toEqual(results))
  clearUserSession()
})
