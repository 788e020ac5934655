import { QueryObserver } from '@tanstack/react-query'
import { act, renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import type { ApiResponse } from '@/core/http/api-response'
import type { ApiTransport } from '@/core/http/transport'
import { Logger } from '@/core/logging/logger'
import { createApiFamilies } from '@/core/service/api-families'
import { StorageKey } from '@/core/storage/storage-keys'
import { setAppSessionJwts } from './auth-state'
import { setCurrentUserExtension } from './current-extension'
import {
  forbiddenPbxIdAtom,
  refetchOwnLines,
  reloadSession,
  reloadSessionIfCurrentPbx,
  selectPbxAndLoadSession,
  watchOwnLines,
} from './load-session'
import { ownExtensionsQuery } from './session-queries'
import { useSessionState } from './use-session-state'
import { clearUserSession, renameSessionUser, userSessionDataAtom } from './user-session-record'

const store = getDefaultStore()
const session = () => store.get(userSessionDataAtom)
const line = (id: number) => ({
  id,
  uuid: `e-${id}`,
  number: `${id}`,
  name: `Line ${id}`,
  type: 'ExtensionLine',
})

const page = (...results: unknown[]) => ({ count: results.length, next: null, previous: null, results })
const responses: Record<string, (pbxId: string) => unknown> = {
  '/app/v1/pbxes/': pbxId => ({
    id: Number(pbxId),
    name: `PBX ${pbxId}`,
    features: { agent_statuses: true },
  }),
  '/extensions/': () => page(line(31)),
  '/users/select/': () => page({ id: 12, full_name: 'Anna Bell' }),
  '/users/12/roles/': () => ({
    roles: [{ name: 'admin', type: null }, null],
    is_superuser: false,
    is_staff: false,
  }),
  '/app/v1/voip-profiles/': () => page(),
}

/** The status of responses by path, and their delay by PBX id. */
const statuses = new Map<string, number>()
const delays = new Map<string, Promise<void>>()
const get = vi.fn(async (address: string): Promise<ApiResponse<unknown>> => {
  const path = Object.keys(responses).find(start => address.startsWith(start)) ?? ''
  const pbxId =
    address
      .match(/pbx_id=(\d+)|pbxes\/(\d+)/)
      ?.slice(1)
      .find(Boolean) ?? ''
  await delays.get(pbxId)
  const status = statuses.get(path) ?? 200
  return status < 300
    ? { ok: true, status, headers: {}, data: status === 204 ? null : responses[path]?.(pbxId) }
    : { ok: false, status, problem: 'SERVER_ERROR', data: { message: 'No.' } }
})
const api = createApiFamilies({ get } as unknown as ApiTransport)

function signIn(id: string, first_name = 'Anna') {
  const claims = { 'custom:user_id': id, email: `user${id}@vantri.example`, first_name }
  setAppSessionJwts({ access_token: `x.${btoa(JSON.stringify(claims))}.x`, refresh_token: 'r' })
}

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) {
    vi.spyOn(Logger.prototype, level).mockImplementation(() => {})
  }
  statuses.clear()
  delays.clear()
  clearUserSession()
  localStorage.clear()
  queryClient.clear()
  signIn('12')
})

it.each([
  ['fails', 500, undefined],
  ['has no body', 204, []],
])('stores the session if the response with bot profiles %s', async (_what, status, botProfiles) => {
  statuses.set('/app/v1/voip-profiles/', status)
  await selectPbxAndLoadSession(api, 7)
  expect(session()).toMatchObject({
    pbxId: 7,
    pbx: { name: 'PBX 7' },
    sessionUser: { id: '12' },
    pbxExtensions: [line(31)],
    pbxUsers: [{ full_name: 'Anna Bell' }],
    agentStatusesEnabled: true,
    isErrored: false,
    isInternalUser: true,
    botProfiles,
    userRoles: { roles: [], is_staff: false },
  })
})

it('loads the session of a PBX without a list of features', async () => {
  const getPbx = vi
    .spyOn(responses, '/app/v1/pbxes/')
    .mockReturnValue({ id: 7, name: 'PBX 7', features: null })
  await selectPbxAndLoadSession(api, 7)
  expect(session()).toMatchObject({ pbxId: 7, pbx: { features: {} } })
  getPbx.mockRestore()
})

it('stays on the PBX that was selected last if the response for an earlier one arrives later', async () => {
  let respond = () => {}
  delays.set('7', new Promise(resolve => (respond = resolve)))
  const first = selectPbxAndLoadSession(api, 7)
  await selectPbxAndLoadSession(api, 8)
  respond()
  await first
  expect(session().pbxId).toBe(8)
})

it('loads the session while other tabs load that of the same PBX', async () => {
  let respond = () => {}
  delays.set('7', new Promise(resolve => (respond = resolve)))
  const loading = selectPbxAndLoadSession(api, 7)
  const loadingInOtherTab = selectPbxAndLoadSession(api, 7)
  respond()
  expect(await Promise.all([loading, loadingInOtherTab])).toEqual([true, true])
  expect(session().pbxId).toBe(7)
})

it.each([
  ['the current PBX again', reloadSession],
  ['another PBX', (families: typeof api) => selectPbxAndLoadSession(families, 9)],
])('keeps the PBX that another tab selected while this one was loading %s', async (_what, load) => {
  await selectPbxAndLoadSession(api, 7)
  let respond = () => {}
  const delay = new Promise<void>(resolve => (respond = resolve))
  for (const pbxId of ['7', '9']) delays.set(pbxId, delay)
  const loading = load(api, 7)
  const stored = JSON.stringify({ ...session(), pbxId: 8 })
  localStorage.setItem(StorageKey.UserSessionData, stored)
  localStorage.setItem(StorageKey.PbxChoice, JSON.stringify({ pbxId: 8 }))
  respond()
  expect(await loading).toBe(false)
  expect(localStorage.getItem(StorageKey.UserSessionData)).toBe(stored)
})

it('loads the PBX that was selected first if the second one fails', async () => {
  let respond = () => {}
  delays.set('7', new Promise(resolve => (respond = resolve)))
  const first = selectPbxAndLoadSession(api, 7)
  statuses.set('/app/v1/pbxes/', 403)
  await expect(selectPbxAndLoadSession(api, 8)).rejects.toMatchObject({ status: 403 })
  statuses.clear()
  respond()
  expect(await first).toBe(true)
  expect(session().pbxId).toBe(7)
})

it.each([
  ['/extensions/', 500, true],
  ['/app/v1/pbxes/', 403, false],
])('rejects with the error response of %s (%i) and keeps the session', async (path, status, isErrored) => {
  await selectPbxAndLoadSession(api, 7)
  statuses.set(path, status)
  await expect(selectPbxAndLoadSession(api, 8)).rejects.toMatchObject({ status, data: { message: 'No.' } })
  expect(session()).toMatchObject({ pbxId: 7, isErrored })
})

it('keeps the session if the response contains no PBX', async () => {
  await selectPbxAndLoadSession(api, 7)
  const getPbx = vi.spyOn(responses, '/app/v1/pbxes/').mockReturnValue({})
  await expect(reloadSession(api, 7)).rejects.toThrow()
  expect(session()).toMatchObject({ pbxId: 7, pbx: { name: 'PBX 7' } })
  getPbx.mockRestore()
})

it('stores no session if the user has signed out while it was loading', async () => {
  const load = selectPbxAndLoadSession(api, 7)
  setAppSessionJwts(undefined)
  await expect(load).rejects.toThrow()
  expect(session()).toEqual({})
})

it('stores the selected line for each PBX, and removes it when another user signs in', async () => {
  const { result } = renderHook(() => useSessionState())
  await act(() => selectPbxAndLoadSession(api, 7))
  act(() => setCurrentUserExtension(7, line(31)))
  await act(() => selectPbxAndLoadSession(api, 8))
  expect(result.current.currentUserExtension).toBeUndefined()
  await act(() => selectPbxAndLoadSession(api, 7))
  expect(result.current.currentUserExtensionId).toBe(31)

  responses['/users/13/roles/'] = () => ({ roles: [], is_superuser: false, is_staff: false })
  signIn('13')
  await act(() => selectPbxAndLoadSession(api, 7))
  expect([result.current.currentUserExtension, result.current.currentUserExtensions]).toEqual([
    undefined,
    undefined,
  ])
})

it('migrates a stored session with a single selected line', async () => {
  const storedSession = { pbxId: 7, sessionUser: { id: '12' }, currentUserExtension: line(31) }
  store.set(userSessionDataAtom, storedSession)
  await selectPbxAndLoadSession(api, 8)
  expect(session().currentUserExtension).toBeUndefined()
  store.set(userSessionDataAtom, storedSession)
  await selectPbxAndLoadSession(api, 7)
  expect(session().currentUserExtensions).toEqual({ 7: line(31) })
})

it('keeps a changed user name until a token contains another name', async () => {
  await selectPbxAndLoadSession(api, 7)
  renameSessionUser({ first_name: 'Zoë', last_name: 'Bell' })
  await selectPbxAndLoadSession(api, 7)
  expect(session().sessionUser).toMatchObject({ id: '12', first_name: 'Zoë', last_name: 'Bell' })
  signIn('12', 'Anne')
  await selectPbxAndLoadSession(api, 7)
  expect(session().sessionUser?.first_name).toBe('Anne')
})

it('updates new and renamed lines, and keeps the selected one', async () => {
  await selectPbxAndLoadSession(api, 7)
  setCurrentUserExtension(7, line(31))
  const lines = vi.spyOn(responses, '/extensions/')
  const renamed = { ...line(31), name: 'Front desk' }
  lines.mockReturnValue(page(renamed, line(32)))
  await refetchOwnLines(api, 8)
  expect(session().currentUserExtension?.name).toBe('Line 31')
  await refetchOwnLines(api, 7)
  const expected = {
    pbxExtensions: [renamed, line(32)],
    currentUserExtension: renamed,
    currentUserExtensions: { 7: renamed },
  }
  expect(session()).toMatchObject(expected)
  lines.mockRestore()
})

it.each([
  ['is replaced by the only other one', [line(32)], line(32)],
  ['is not replaced if there are several', [line(32), line(33)], undefined],
])('a selected line that was given to a colleague %s', async (_what, others, replacement) => {
  await selectPbxAndLoadSession(api, 8)
  setCurrentUserExtension(8, line(31))
  await selectPbxAndLoadSession(api, 7)
  setCurrentUserExtension(7, line(31))
  const lines = vi.spyOn(responses, '/extensions/').mockReturnValue(page(...others))
  queryClient.clear()
  await reloadSession(api, 7)
  lines.mockRestore()
  expect(session().currentUserExtension).toEqual(replacement)
  expect(session().currentUserExtensions).toEqual({ 8: line(31), ...(replacement && { 7: replacement }) })
  await reloadSession(api, 7)
  expect(session().lostLine).toEqual(line(31))
})

it.each([403, 404])('loads the session although the service refuses its lists with %i', async status => {
  const lists = { pbxExtensions: [line(31)], pbxUsers: [{ id: 12 }], userRoles: { is_staff: false } }
  await selectPbxAndLoadSession(api, 7)
  setCurrentUserExtension(7, line(31))
  queryClient.clear()
  for (const path of ['/extensions/', '/users/select/', '/users/12/roles/']) statuses.set(path, status)
  await reloadSession(api, 7)
  expect(session()).toMatchObject({ ...lists, currentUserExtension: line(31), isErrored: false })
  await selectPbxAndLoadSession(api, 8)
  expect(session()).toMatchObject({ pbxId: 8, pbxExtensions: [], pbxUsers: [], userRoles: undefined })
  expect(store.get(forbiddenPbxIdAtom)).toBeUndefined()
})

it('keeps the selected lines of each user until their next sign-in', async () => {
  await selectPbxAndLoadSession(api, 7)
  setCurrentUserExtension(7, line(31))
  clearUserSession()
  responses['/users/13/roles/'] = () => ({ roles: [], is_superuser: false, is_staff: false })
  signIn('13')
  await selectPbxAndLoadSession(api, 7)
  expect(session().currentUserExtension).toBeUndefined()
  clearUserSession()
  signIn('12')
  await selectPbxAndLoadSession(api, 7)
  expect(session().currentUserExtension).toEqual(line(31))

  // The user turns the phone off before the next sign-out.
  setCurrentUserExtension(7, undefined)
  clearUserSession()
  await selectPbxAndLoadSession(api, 7)
  expect(session().currentUserExtension).toBeUndefined()
})

it('reloads the session after a change to the lines of the user, or once they are refused', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  await selectPbxAndLoadSession(api, 7)
  setCurrentUserExtension(7, line(31))
  onTestFinished(watchOwnLines(api, 7))
  const countReloads = async () => {
    get.mockClear()
    await vi.advanceTimersByTimeAsync(5 * 60_000)
    return get.mock.calls.filter(([address]) => address.startsWith('/app/v1/pbxes/')).length
  }
  expect(await countReloads()).toBe(0)
  const lines = vi.spyOn(responses, '/extensions/').mockReturnValue(page(line(32)))
  onTestFinished(() => lines.mockRestore())
  // The line changes even if the rest of the session can't be loaded yet.
  statuses.set('/app/v1/pbxes/', 500)
  expect(await countReloads()).toBe(1)
  expect(session().currentUserExtension).toEqual(line(32))
  statuses.clear()
  expect([await countReloads(), await countReloads()]).toEqual([1, 0])
  lines.mockReturnValue(page(line(33)))
  await refetchOwnLines(api, 7)
  expect([await countReloads(), await countReloads()]).toEqual([1, 0])

  statuses.set('/extensions/', 500)
  expect(await countReloads()).toBe(0)
  statuses.set('/extensions/', 403)
  expect([await countReloads(), await countReloads()]).toEqual([1, 0])
  expect(store.get(forbiddenPbxIdAtom)).toBeUndefined()
  statuses.clear()
  expect(await countReloads()).toBe(0)
  for (const path of ['/extensions/', '/app/v1/pbxes/']) statuses.set(path, 403)
  expect(await countReloads()).toBe(1)
  expect(store.get(forbiddenPbxIdAtom)).toBe(7)
})

it('does not return to the previous PBX when its session is refreshed', async () => {
  await selectPbxAndLoadSession(api, 7)
  const switching = selectPbxAndLoadSession(api, 8)
  reloadSessionIfCurrentPbx(api, 7)
  await Promise.all([switching, reloadSession(api, 7)])
  reloadSessionIfCurrentPbx(api, 7)
  expect(session().pbxId).toBe(8)
  get.mockClear()
  reloadSessionIfCurrentPbx(api, 8)
  expect(get).toHaveBeenCalledWith('/app/v1/pbxes/8/', undefined, undefined)
})

it('shares pending requests with components, even after they unmount', async () => {
  let respond = () => {}
  delays.set('7', new Promise(resolve => (respond = resolve)))
  get.mockClear()
  const unsubscribe = new QueryObserver(queryClient, ownExtensionsQuery(api, 7)).subscribe(() => {})
  const loading = selectPbxAndLoadSession(api, 7)
  unsubscribe()
  respond()
  await loading
  expect(session().pbxExtensions).toEqual([line(31)])
  expect(get.mock.calls.filter(([address]) => address.startsWith('/extensions/'))).toHaveLength(1)
})
