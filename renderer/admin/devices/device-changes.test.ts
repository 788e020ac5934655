/*
 * Runs the real functions for changing phones against one fake transport. `request` stands in for
 * the four HTTP methods, records how many calls overlap, and answers with whatever `respond`
 * returns for the path. A test steers the outcome through `respond`, or through a one-time
 * override, and then checks the result, the sent bodies or the query cache. The cache and the
 * recorded calls are shared, so they are cleared before each test.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { createDevice, deleteDevice, setDesiredFirmware, updateDevice } from './device-changes'
import { paginatedDevicesQuery } from './device-queries'

const errorResponse = (status: number, data: unknown) => ({
  ok: false,
  status,
  data,
  problem: 'CLIENT_ERROR',
})
const okResponse = { ok: true, status: 200, data: { id: 5 } }
/** Returns the response to a request. By default, every request succeeds. */
let respond: (path: string) => object
let pendingCount = 0
let maxPendingCount = 0
const request = vi.fn(async (path: string, _body?: unknown) => {
  maxPendingCount = Math.max(maxPendingCount, ++pendingCount)
  // Without this wait, requests would hardly overlap, and the highest count couldn't show the
  // limit.
  await new Promise(resolve => setTimeout(resolve, 1))
  pendingCount--
  return respond(path)
})
Object.assign(getLegacyApiClient().getHttpTransport(), {
  get: request,
  post: request,
  patch: request,
  delete: request,
})

beforeEach(() => {
  respond = () => okResponse
  maxPendingCount = 0
  request.mockClear()
  queryClient.clear()
})

it('sets the firmware of at most six phones at a time, and counts the failures', async () => {
  // Only the update of phone 17 has such a path. The reload is a bulk request with its own path.
  respond = path => (path.endsWith('/17/') ? errorResponse(400, null) : okResponse)
  const ids = Array.from({ length: 50 }, (_, index) => index + 1)
  expect(await setDesiredFirmware(7, ids, '5.0')).toBe(1)
  expect(maxPendingCount).toBe(6)
  // Each of the 50 phones gets an update and a reload, except that the phone whose update failed isn't reloaded.
  expect(request).toHaveBeenCalledTimes(99)
})

it('saves a phone and reports that its reload failed', async () => {
  // Only the reload is refused. With `reboots: true` the reboot request is sent instead, so the
  // second call reports no failed command.
  respond = path => (path.endsWith('/bulk-reload-config/') ? errorResponse(400, null) : okResponse)
  expect(await updateDevice(7, 5, {}, { reboots: false })).toMatchObject({ failedCommand: 'reload' })
  expect(await updateDevice(7, 5, {}, { reboots: true })).toMatchObject({ failedCommand: undefined })
})

it('sends only the accepted fields of a new phone, with a shortened name', async () => {
  // The emoji is one visible character, but five code points.
  await createDevice(7, {
    station_label: `${'a'.repeat(47)}👨‍👩‍👦`,
    assigned_user_id: 3,
    primary_extension_id: 9,
    wifi_password: 'secret',
  })
  // The reload that follows the creation is recorded too, so the body only has to be among the
  // calls. The name drops the emoji as a whole instead of cutting it apart, which leaves 47
  // letters.
  expect(request.mock.calls.map(([_path, body]) => body)).toContainEqual({
    station_label: `${'a'.repeat(47)}👨‍👩‍👦`,
    name: 'a'.repeat(47),
    assigned_user: 3,
    has_new_config: true,
    pages: 0,
  })
})

it('restores a phone in the cached lists if its deletion fails', async () => {
  const { queryKey } = paginatedDevicesQuery(7, {})
  // This page doesn't contain phone 5, so its count has to stay at 30.
  const otherQueryKey = paginatedDevicesQuery(7, { offset: 25 }).queryKey
  const page = { count: 30, results: [{ id: 5 }, { id: 6 }] }
  queryClient.setQueryData(queryKey, page)
  queryClient.setQueryData(otherQueryKey, { count: 30, results: [{ id: 7 }] })
  let release = () => {}
  // Holds the deletion open, so that the cache can be inspected before the service refuses.
  request.mockImplementationOnce(async () => {
    await new Promise<void>(resolve => {
      release = resolve
    })
    return errorResponse(403, null)
  })
  const deletion = deleteDevice(7, 5)
  // `deleteDevice` first awaits the cancellation of running queries, so the phone disappears
  // slightly later than the call.
  await vi.waitFor(() =>
    expect(queryClient.getQueryData(queryKey)).toEqual({ count: 29, results: [{ id: 6 }] }),
  )
  expect(queryClient.getQueryData(otherQueryKey)).toMatchObject({ count: 30 })
  release()
  await expect(deletion).rejects.toMatchObject({ status: 403 })
  // The old pages are put back before the error is rethrown, so they are complete by now.
  expect(queryClient.getQueryData(queryKey)).toEqual(page)
})
