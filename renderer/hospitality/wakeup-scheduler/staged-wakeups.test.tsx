import { QueryClientProvider } from '@tanstack/react-query'
import { renderHook, waitFor } from '@testing-library/react'
import { expect, it, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import { queryClient } from '@/core/cache/query-client'
import type { NewWakeupCall } from '@/core/service/hotels'
import '@/core/texts/app-i18n'
import { NO_HOTEL_PERMISSIONS } from '../hotel-permissions'
import { getHotelGatewayApi } from '../records/hotel'
import { type StagedWakeup, useSendStagedWakeups } from './staged-wakeups'

const hotel = { pbx: { id: 9, uuid: 'hotel' }, timeZone: 'UTC', permissions: NO_HOTEL_PERMISSIONS }
const staged = ['101', '102'].map((number, id): StagedWakeup => {
  const room = {
    id,
    lineUuid: `line-${number}`,
    number,
    name: '',
    status: 3,
    wakeupCount: 0,
    voicemailCount: 0,
  }
  return { id, room, day: '2099-03-01', time: '07:00' }
})

it('keeps the calls that the service has left out, and sends only these again', async () => {
  const calls: (NewWakeupCall & { uuid: string })[] = []
  const list = <Entry,>(results: Entry[]) => ({
    ok: true as const,
    status: 200,
    data: { count: results.length, next: null, previous: null, results },
  })
  const api = getHotelGatewayApi()
  vi.spyOn(api, 'listRooms').mockImplementation(async () => list([]))
  vi.spyOn(api, 'listWakeupCalls').mockImplementation(async () => list([...calls]))
  const create = vi.spyOn(api, 'createWakeupCalls').mockImplementation(async (_pbx, sent) => {
    const [first] = [sent].flat()
    if (first) calls.push({ ...first, uuid: first.extension_uuid })
    return { ok: true, status: 200, data: { created: 1 } }
  })
  const toast = vi.spyOn(appToaster, 'create').mockReturnValue('id')
  const onAccepted = vi.fn()
  const { result } = renderHook(() => useSendStagedWakeups(hotel, onAccepted), {
    wrapper: ({ children }) => <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>,
  })
  result.current.apply(staged)
  await waitFor(() => expect(toast.mock.lastCall).toMatchObject([{ type: 'error' }]))
  expect(onAccepted.mock.calls.flat(2)).toEqual([])

  await waitFor(() => expect(result.current.isApplying).toBe(false))
  result.current.apply(staged)
  await waitFor(() => expect(toast.mock.lastCall).toMatchObject([{ type: 'success' }]))
  expect(create.mock.lastCall?.[1]).toMatchObject([{ extension_uuid: 'line-102' }])
  expect(onAccepted.mock.calls.flat(2)).toEqual(staged)
})
