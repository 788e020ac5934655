import { beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { createDevice, deleteDevice, setDesiredFirmware, updateDevice } from './device-changes'
import { paginatedDevicesQuery } from './device-queries'

const refuse = (status: number, data: unknown) => ({ ok: false, status, data, problem: 'CLIENT_ERROR' })
const accept = { ok: true, status: 200, data: { id: 5 } }
/** Returns the response to a request. By default, every request succeeds. */
let answer: (path: string) => object
let open = 0
let mostOpen = 0
const request = vi.fn(async (path: string, _body?: unknown) => {
  mostOpen = Math.max(mostOpen, ++open)
  await new Promise(resolve => setTimeout(resolve, 1))
  open--
  return answer(path)
})
Object.assign(getLegacyApiClient().getHttpTransport(), {
  get: request,
  post: request,
  patch: request,
  delete: request,
})

beforeEach(() => {
  answer = () => accept
  mostOpen = 0
  request.mockClear()
  queryClient.clear()
})

it('sets the firmware of at most six phones at a time, and counts the failures', async () => {
  answer = path => (path.endsWith('/17/') ? refuse(400, null) : accept)
  const ids = Array.from({ length: 50 }, (_, index) => index + 1)
  expect(await setDesiredFirmware(7, ids, '5.0')).toBe(1)
  expect(mostOpen).toBe(6)
  // The phone that failed gets no request to reload.
  expect(request).toHaveBeenCalledTimes(99)
})

it('saves a phone and reports that its reload failed', async () => {
  answer = path => (path.endsWith('/bulk-reload-config/') ? refuse(400, null) : accept)
  expect(await updateDevice(7, 5, {}, { reboots: false })).toMatchObject({ missed: 'reload' })
  expect(await updateDevice(7, 5, {}, { reboots: true })).toMatchObject({ missed: undefined })
})

it('sends only the accepted fields of a new phone, with a shortened name', async () => {
  // The emoji is one visible character, but five code points.
  await createDevice(7, {
    station_label: `${'a'.repeat(47)}👨‍👩‍👦`,
    assigned_user_id: 3,
    primary_extension_id: 9,
    wifi_password: 'secret',
  })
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
  const other = paginatedDevicesQuery(7, { offset: 25 }).queryKey
  const page = { count: 30, results: [{ id: 5 }, { id: 6 }] }
  queryClient.setQueryData(queryKey, page)
  queryClient.setQueryData(other, { count: 30, results: [{ id: 7 }] })
  let release = () => {}
  request.mockImplementationOnce(async () => {
    await new Promise<void>(resolve => {
      release = resolve
    })
    return refuse(403, null)
  })
  const deletion = deleteDevice(7, 5)
  await vi.waitFor(() =>
    expect(queryClient.getQueryData(queryKey)).toEqual({ count: 29, results: [{ id: 6 }] }),
  )
  expect(queryClient.getQueryData(other)).toMatchObject({ count: 30 })
  release()
  await expect(deletion).rejects.toMatchObject({ status: 403 })
  expect(queryClient.getQueryData(queryKey)).toEqual(page)
})
