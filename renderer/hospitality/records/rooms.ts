// The rooms of a hotel. Their status comes from the gateway, and the numbers and names of their lines from the main
// service.
import { queryOptions, useMutation, useQuery } from '@tanstack/react-query'
import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'
import { createPollingInterval, queryClient } from '@/core/cache/query-client'
import { formatApiError } from '@/core/http/api-error-details'
import { sendChangeAndRetryIfLost } from '@/core/http/retry-lost-request'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { getExtensionsKeyPrefix } from '@/core/records/extensions'
import type { ExtensionLine } from '@/core/service/extensions'
import { type HotelRoom, RoomStatus } from '@/core/service/hotels'
import { getApiFamilies } from '@/core/session/use-api'
import { hotelToastAdapter } from '../hotel-toasts'
import {
  type CurrentHotel,
  cancelAndRefetchQuery,
  getHotelGatewayApi,
  getHotelRoomsQueryKey,
  getHotelVoicemailsKeyPrefix,
  getWakeupCallsQueryKey,
} from './hotel'

export interface Room {
  /** The ID of the room's line. Negative for a room without a line. */
  id: number
  /** The UUID that identifies the room in requests. */
  lineUuid: string
  number: string
  name: string
  /** A `RoomStatus`. Later versions of the service may return other values. */
  status: number
  wakeupCount: number
  /** 0 if the service doesn't return a count. */
  voicemailCount: number
}

const MAX_ROOMS = 500
const POLL_INTERVAL_MS = 30_000
/** Dashboards stay open all day, so the lines are refetched to show the numbers of new rooms. */
const LINES_POLL_INTERVAL_MS = 10 * 60_000

function roomsQuery({ pbx }: CurrentHotel) {
  return queryOptions({
    queryKey: getHotelRoomsQueryKey(pbx.id),
    queryFn: async ({ signal }) => {
      const { results } = unwrapResponse(
        await getHotelGatewayApi().listRooms(pbx.uuid, { limit: MAX_ROOMS }, { signal }),
      )
      const rooms = new Map<string, HotelRoom>()
      for (const room of results) {
        const lineUuid = getLineUuid(room)
        if (lineUuid && !rooms.has(lineUuid)) rooms.set(lineUuid, room)
      }
      return [...rooms.values()]
    },
  })
}

/** Creates the query for all lines of the PBX. The field `hospitality` says whether a line is a room. */
export function hotelPbxLinesQuery({ pbx }: Pick<CurrentHotel, 'pbx'>) {
  return queryOptions({
    queryKey: [...getExtensionsKeyPrefix(pbx.id), 'hotel'],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().extensions.getExtensionLines(pbx.id, {}, { signal })).results,
  })
}

/**
 * Returns the rooms sorted by number, in the form that `QueryContent` needs. They are available once all required requests
 * have succeeded. With `isLive`, they are polled, and hidden after a failed poll until the next one succeeds.
 */
export function useRooms(hotel: CurrentHotel, { isLive = false } = {}) {
  const { data: lines, ...linesQuery } = useQuery({
    ...hotelPbxLinesQuery(hotel),
    ...(isLive && {
      // Rooms may stay hidden until the lines have loaded, so a failed request is soon repeated.
      refetchInterval: createPollingInterval(LINES_POLL_INTERVAL_MS, {
        intervalUntilLoaded: POLL_INTERVAL_MS,
      }),
    }),
  })
  const rooms = useQuery({
    ...roomsQuery(hotel),
    ...(isLive && {
      refetchInterval: createPollingInterval(POLL_INTERVAL_MS, { intervalUntilLoaded: POLL_INTERVAL_MS }),
    }),
    select: useCallback((loadedRooms: HotelRoom[]) => mergeRoomsWithLines(loadedRooms, lines), [lines]),
  })
  return {
    data: isLive && rooms.isError ? undefined : (rooms.data ?? undefined),
    /** The rooms of the last successful response, also while polls fail. */
    lastKnown: rooms.data ?? undefined,
    error: rooms.error ?? linesQuery.error,
    errorUpdateCount: rooms.errorUpdateCount + linesQuery.errorUpdateCount,
    refetch: async () => {
      const results = await Promise.all([linesQuery.refetch(), rooms.refetch()])
      return { isError: results.some(({ isError }) => isError) }
    },
  }
}

const collator = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' })

/**
 * Combines the rooms with the numbers and names of their lines. Returns `null` if a room needs its line and the lines
 * have not loaded yet.
 */
export function mergeRoomsWithLines(rooms: HotelRoom[], lines: ExtensionLine[] | undefined): Room[] | null {
  const findLine = createLineFinderByUuid(lines)
  if (!lines && !rooms.every(isComplete)) return null
  return rooms
    .map((room): Room => {
      const lineUuid = getLineUuid(room)
      const complete = isComplete(room) ? room : undefined
      const { id, number = '', name = '' } = complete ?? findLine(lineUuid) ?? {}
      return {
        id: id ?? createId(lineUuid),
        lineUuid,
        number,
        name,
        status: getStatus(room),
        wakeupCount: room.wakeup_calls_count ?? 0,
        voicemailCount: complete?.voicemail_count ?? 0,
      }
    })
    .sort(compareNumbers)
}

/** Returns a function that finds a line by its UUID. The hotel API may write UUIDs in a different case. */
export function createLineFinderByUuid(lines: readonly ExtensionLine[] = []) {
  const linesByUuid = new Map(lines.map(line => [line.extension_uuid?.toLowerCase(), line]))
  return (uuid: string | null | undefined) => (uuid ? linesByUuid.get(uuid.toLowerCase()) : undefined)
}

function getLineUuid({ extension_uuid, uuid }: HotelRoom): string {
  return extension_uuid || uuid
}

function getStatus({ status_code, status }: HotelRoom): number {
  return status_code ?? status ?? RoomStatus.Dirty
}

function isComplete({ id, number, name, hospitality }: HotelRoom): boolean {
  return [id, number, name, hospitality].every(value => value != null)
}

/**
 * Creates an ID for a room without a line. It is the same for every response, and negative, so that it differs from
 * the IDs of lines.
 */
function createId(lineUuid: string): number {
  let hash = 0
  for (const letter of lineUuid) hash = (hash * 31 + letter.charCodeAt(0)) | 0
  return -(Math.abs(hash) + 1)
}

/** Sorts rooms by number. Rooms without a number come last. */
function compareNumbers({ number }: Room, other: Room): number {
  if (!number || !other.number) return Number(!number) - Number(!other.number)
  return collator.compare(number, other.number)
}

/** Returns whether the guest has left: setting this status cancels the room's wake-up calls. */
function isVacatedStatus(status: number): boolean {
  return status === RoomStatus.Clean || status === RoomStatus.Inspected
}

/** Refetches the rooms, and returns a function that finds the current status of a room. */
export async function fetchRoomStatusFinder(hotel: CurrentHotel): Promise<(room: Room) => number> {
  const current = await cancelAndRefetchQuery({ ...roomsQuery(hotel), retry: false })
  const statuses = new Map(current.map(room => [getLineUuid(room), getStatus(room)]))
  return ({ lineUuid, status }) => statuses.get(lineUuid) ?? status
}

/** Refetches the rooms, and returns those whose status has changed to Clean or Inspected since `rooms` was loaded. */
export async function fetchNewlyVacatedRooms(hotel: CurrentHotel, rooms: readonly Room[]): Promise<Room[]> {
  const findStatus = await fetchRoomStatusFinder(hotel)
  return rooms.filter(room => {
    const now = findStatus(room)
    return now !== room.status && isVacatedStatus(now)
  })
}

export function useChangeRoomStatus(hotel: CurrentHotel) {
  const { pbx } = hotel
  const { t } = useTranslation()
  return useMutation({
    mutationFn: async ({ room, status }: { room: Room; status: RoomStatus }) =>
      unwrapResponse(
        await sendChangeAndRetryIfLost(
          () => getHotelGatewayApi().updateRoom(room.lineUuid, { status }),
          async () => ((await fetchRoomStatusFinder(hotel))(room) === status ? { status } : undefined),
        ),
      ),
    onSuccess: async (changed, { room, status }) => {
      const queryKey = getHotelRoomsQueryKey(pbx.id)
      const isPolling = queryClient.isFetching({ queryKey }) > 0
      // A pending poll may be older than this change.
      await queryClient.cancelQueries({ queryKey })
      queryClient.setQueryData(queryKey, (rooms: HotelRoom[] | undefined) =>
        rooms?.map(entry =>
          getLineUuid(entry) === room.lineUuid ? { ...entry, ...changed, status_code: status } : entry,
        ),
      )
      // The canceled poll may have contained changes by colleagues.
      if (isPolling) void queryClient.invalidateQueries({ queryKey })
      hotelToastAdapter.create({ type: 'success', title: t('hotels.dashboard.roomDetail.statusUpdated') })
      // If the guest has left, the service cancels the wake-up calls and clears the voicemails.
      void queryClient.invalidateQueries({ queryKey: getWakeupCallsQueryKey(pbx.id) })
      void queryClient.invalidateQueries({ queryKey: getHotelVoicemailsKeyPrefix(pbx.id) })
    },
    onError: error =>
      hotelToastAdapter.create({
        type: 'error',
        title: t('hotels.dashboard.roomDetail.statusUpdateFailed'),
        description: formatApiError(error),
      }),
  })
}

export function useResetAllRooms(hotel: CurrentHotel) {
  const { pbx } = hotel
  const { t } = useTranslation()
  return useMutation({
    mutationFn: async () =>
      unwrapResponse(
        await sendChangeAndRetryIfLost(
          () => getHotelGatewayApi().resetAllRooms(pbx.uuid, { status: RoomStatus.Dirty }),
          async () => {
            const rooms = await cancelAndRefetchQuery({ ...roomsQuery(hotel), retry: false })
            const isReset = rooms.every(room => getStatus(room) === RoomStatus.Dirty)
            return isReset ? { updated: rooms.length } : undefined
          },
        ),
      ),
    onSuccess: response => {
      const title = t('hotels.dashboard.resetRoomsSuccess', { count: response?.updated ?? 0 })
      hotelToastAdapter.create({ type: 'success', title })
      void queryClient.invalidateQueries({ queryKey: getHotelRoomsQueryKey(pbx.id) })
    },
    onError: error =>
      hotelToastAdapter.create({
        type: 'error',
        title: t('hotels.dashboard.resetRoomsFailed'),
        description: formatApiError(error),
      }),
  })
}
