// The wake-up calls of a hotel. One query serves the buttons of all rooms and their popovers.
import { queryOptions, useMutation, useQuery } from '@tanstack/react-query'
import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'
import { createPollingInterval, queryClient } from '@/core/cache/query-client'
import { formatApiError } from '@/core/http/api-error-details'
import { is4xxError } from '@/core/http/create-once'
import { sendChangeAndRetryIfLost } from '@/core/http/retry-lost-request'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { WakeupCall } from '@/core/service/hotels'
import { hotelToastAdapter } from '../hotel-toasts'
import { fetchAllHotelListPages } from './fetch-all-hotel-list-pages'
import {
  type CurrentHotel,
  cancelAndRefetchQuery,
  getHotelGatewayApi,
  getHotelRoomsQueryKey,
  getWakeupCallsQueryKey,
} from './hotel'
import type { Room } from './rooms'

export interface RoomWakeupCall {
  id: string
  lineUuid: string
  roomNumber: string
  /** The time of the call in ISO 8601. Empty if the service doesn't return it. */
  at: string
  /** The result of `getWakeupStatus`. */
  status: string
}

/** Summary of a room's wake-up calls: `tried` if one is not answered yet, `cleared` if all are, else `undefined`. */
export type WakeupTone = 'tried' | 'cleared' | undefined

const PAGE_SIZE = 500
const POLL_INTERVAL_MS = 30_000
const HISTORY_STALE_TIME_MS = 120_000
const MINUTE_MS = 60_000

function wakeupsQuery({ pbx }: CurrentHotel) {
  return queryOptions({
    queryKey: getWakeupCallsQueryKey(pbx.id),
    queryFn: async ({ signal }) => {
      const calls = await fetchAllHotelListPages(PAGE_SIZE, query =>
        getHotelGatewayApi().listWakeupCalls(pbx.uuid, query, { signal }),
      )
      return calls.map(toWakeup)
    },
    staleTime: POLL_INTERVAL_MS,
    refetchInterval: createPollingInterval(POLL_INTERVAL_MS, { intervalUntilLoaded: POLL_INTERVAL_MS }),
    refetchOnWindowFocus: false,
  })
}

/** Creates the query for all past and future wake-up calls, including canceled ones. */
export function wakeupCallsIncludingCanceledQuery({ pbx }: CurrentHotel) {
  return queryOptions({
    queryKey: [...getWakeupCallsQueryKey(pbx.id), 'history'],
    queryFn: ({ signal }) =>
      fetchAllHotelListPages(PAGE_SIZE, query =>
        getHotelGatewayApi().listWakeupCalls(pbx.uuid, { ...query, include_deleted: true }, { signal }),
      ),
    staleTime: HISTORY_STALE_TIME_MS,
    refetchOnWindowFocus: false,
  })
}

/** Queries the wake-up calls of all rooms, including those that have already taken place. */
export function useAllWakeupCalls(hotel: CurrentHotel) {
  return useQuery(wakeupsQuery(hotel))
}

/** Queries the wake-up calls of one room, the earliest first. */
export function useRoomWakeups(hotel: CurrentHotel, room: Room) {
  return useQuery({
    ...wakeupsQuery(hotel),
    select: useCallback((wakeups: RoomWakeupCall[]) => createRoomWakeupCallsFinder(wakeups)(room), [room]),
  })
}

function toWakeup(call: WakeupCall): RoomWakeupCall {
  return {
    id: call.uuid,
    lineUuid: call.extension_uuid ?? '',
    roomNumber: call.room_number ?? '',
    at: getWakeupCallIsoTime(call),
    status: getWakeupStatus(call),
  }
}

/** Returns the time of a wake-up call in ISO 8601, or an empty string if the service doesn't return it. */
export function getWakeupCallIsoTime({ wakeup_timestamp: timestamps, wuc_timestamp }: WakeupCall): string {
  return timestamps?.iso_8601_utc || timestamps?.timestamp || wuc_timestamp || ''
}

/**
 * Returns the status of a wake-up call. `tried` means that the guest did not answer, `cleared` that the guest
 * answered. Later versions of the service may return other values.
 */
export function getWakeupStatus({ display_status, deleted_at, done, status }: WakeupCall): string {
  if (display_status) return display_status
  if (deleted_at != null) return 'canceled'
  if (status !== 1) return 'scheduled'
  return done ? 'cleared' : 'tried'
}

type NamedRoom = Pick<Room, 'lineUuid' | 'number' | 'name'>

/**
 * Returns a function that finds the calls of a room, the earliest first. It leaves out canceled calls. A call without
 * the UUID of its line is found by the number or name of the room, which another room may share.
 */
export function createRoomWakeupCallsFinder(
  wakeups: readonly RoomWakeupCall[],
): (room: NamedRoom) => RoomWakeupCall[] {
  const groups = new Map<string, RoomWakeupCall[]>()
  for (const wakeup of wakeups) {
    if (!['scheduled', 'tried', 'cleared'].includes(wakeup.status)) continue
    const key = wakeup.lineUuid.toLowerCase() || normalizeRoomNumber(wakeup.roomNumber)
    if (key) groups.set(key, [...(groups.get(key) ?? []), wakeup])
  }
  return ({ lineUuid, number, name }) => {
    const keys = [lineUuid.toLowerCase(), normalizeRoomNumber(number), normalizeRoomNumber(name)]
    const found = new Set(keys.flatMap(key => groups.get(key) ?? []))
    return [...found].sort((one, other) => (one.at < other.at ? -1 : Number(one.at > other.at)))
  }
}

/** Normalizes a room number for comparisons: "007" is the same room as "7". */
function normalizeRoomNumber(number: string): string {
  return number
    .trim()
    .replace(/^0+(?=\d)/, '')
    .toLowerCase()
}

export function getWakeupTone(wakeups: readonly RoomWakeupCall[]): WakeupTone {
  if (wakeups.some(({ status }) => status !== 'cleared')) return 'tried'
  return wakeups.length > 0 ? 'cleared' : undefined
}

interface WakeupChange<Change, Result> {
  send: (change: Change) => Promise<Result>
  /** Returns the text of the toast after a successful change. */
  formatSuccess: (result: Result) => string
  /** The title of the toast after a failed change. */
  errorTitle: string
}

/**
 * Changes wake-up calls, then refetches them and the rooms with their counts. This also happens after a failure,
 * since the request may have succeeded although its response was lost.
 */
function useWakeupChange<Change, Result>(
  { pbx }: CurrentHotel,
  { send, formatSuccess, errorTitle }: WakeupChange<Change, Result>,
) {
  return useMutation({
    mutationFn: send,
    onSuccess: result => hotelToastAdapter.create({ type: 'success', title: formatSuccess(result) }),
    onError: error =>
      hotelToastAdapter.create({ type: 'error', title: errorTitle, description: formatApiError(error) }),
    onSettled: () => {
      void queryClient.invalidateQueries({ queryKey: getWakeupCallsQueryKey(pbx.id) })
      void queryClient.invalidateQueries({ queryKey: getHotelRoomsQueryKey(pbx.id) })
    },
  })
}

/**
 * Refetches the calls, and returns a function that checks whether a room already has a call at the same minute. A
 * colleague may have scheduled it, or an earlier request whose response was lost.
 */
export async function fetchDuplicateWakeupChecker(
  hotel: CurrentHotel,
): Promise<(room: Room, at: Date) => boolean> {
  const findWakeups = createRoomWakeupCallsFinder(await cancelAndRefetchQuery(wakeupsQuery(hotel)))
  const getMinute = (time: number) => Math.floor(time / MINUTE_MS)
  return (room, at) =>
    findWakeups(room).some(
      wakeup => wakeup.status === 'scheduled' && getMinute(Date.parse(wakeup.at)) === getMinute(at.getTime()),
    )
}

/** Resolves if the service has scheduled the calls although its response was lost, and throws `error` otherwise. */
export async function rethrowUnlessWakeupCallsScheduled(
  hotel: CurrentHotel,
  calls: readonly { room: Room; at: Date }[],
  error: unknown,
): Promise<undefined> {
  const isScheduled = is4xxError(error)
    ? undefined
    : await fetchDuplicateWakeupChecker(hotel).catch(() => undefined)
  if (!isScheduled || !calls.every(({ room, at }) => isScheduled(room, at))) throw error
}

export function useScheduleWakeup(hotel: CurrentHotel) {
  const { t } = useTranslation()
  return useWakeupChange(hotel, {
    send: async ({ room, at }: { room: Room; at: Date }) => {
      const isScheduled = await fetchDuplicateWakeupChecker(hotel)
      if (isScheduled(room, at)) return
      await getHotelGatewayApi()
        .createWakeupCalls(hotel.pbx.uuid, {
          pbx_uuid: hotel.pbx.uuid,
          extension_uuid: room.lineUuid,
          wuc_timestamp: at.toISOString(),
        })
        .then(unwrapResponse)
        .catch(error => rethrowUnlessWakeupCallsScheduled(hotel, [{ room, at }], error))
    },
    formatSuccess: () => t('hotels.dashboard.wakeupPopover.scheduleSuccess'),
    errorTitle: t('hotels.dashboard.wakeupPopover.scheduleFailed'),
  })
}

export function useCancelWakeup(hotel: CurrentHotel) {
  const { t } = useTranslation()
  return useWakeupChange(hotel, {
    send: async ({ id }: RoomWakeupCall) => {
      unwrapResponse(await getHotelGatewayApi().deleteWakeupCall(id))
      // Removes the call immediately, so that it can't be canceled a second time before the refetch.
      queryClient.setQueryData(wakeupsQuery(hotel).queryKey, known => known?.filter(call => call.id !== id))
    },
    formatSuccess: () => t('hotels.wakeupScheduler.cancelSuccess'),
    errorTitle: t('hotels.wakeupScheduler.cancelFailed'),
  })
}

/** Cancels all wake-up calls of a room. */
export function useCancelRoomWakeups(hotel: CurrentHotel) {
  const { t } = useTranslation()
  return useWakeupChange(hotel, {
    send: async (room: Room) => {
      const query = wakeupsQuery(hotel)
      const known = createRoomWakeupCallsFinder(queryClient.getQueryData(query.queryKey) ?? [])(room)
      return unwrapResponse(
        await sendChangeAndRetryIfLost(
          () => getHotelGatewayApi().clearWakeupCalls(hotel.pbx.uuid, { extension_uuid: room.lineUuid }),
          async () => {
            // A repeated request would also cancel a call that a colleague has scheduled since the first one.
            const current = await cancelAndRefetchQuery({ ...query, retry: false })
            const isCleared = !current.some(({ id }) => known.some(call => call.id === id))
            return isCleared ? { deleted: known.length } : undefined
          },
        ),
      )
    },
    formatSuccess: result => {
      const count = result?.deleted ?? 0
      return t('hotels.dashboard.wakeupPopover.clearAllSuccess', { count, suffix: count === 1 ? '' : 's' })
    },
    errorTitle: t('hotels.dashboard.wakeupPopover.clearAllFailed'),
  })
}
