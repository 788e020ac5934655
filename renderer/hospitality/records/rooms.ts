// The rooms of a hotel. The gateway knows their state, the main service the numbers and names of their lines.
import { queryOptions, useMutation, useQuery } from '@tanstack/react-query'
import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'
import { queryClient } from '@/core/cache/query-client'
import { formatRejection } from '@/core/http/rejection'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { extensionsQueryKey } from '@/core/records/extensions'
import type { ExtensionLine } from '@/core/service/extensions'
import { type HotelRoom, RoomStatus } from '@/core/service/hotels'
import { getApiFamilies } from '@/core/session/use-api'
import { hotelToastAdapter } from '../hotel-toasts'
import {
  getHotelGateway,
  type Hotel,
  keyOfRooms,
  keyOfRoomVoicemails,
  keyOfWakeups,
  refetchList,
} from './hotel'

export interface Room {
  /** That of its line; below zero for a room without one. */
  id: number
  /** By which the service is asked for everything of the room. */
  lineUuid: string
  number: string
  name: string
  /** A `RoomStatus`; later services may know others. */
  status: number
  wakeupCount: number
  /** 0 where the service does not count them. */
  voicemailCount: number
}

const MOST_ROOMS = 500
const ASK_EVERY_MS = 30_000
/** A room that opens while a dashboard stands there all day gets its number by then. */
const ASK_FOR_LINES_EVERY_MS = 10 * 60_000

function roomsQuery({ pbx }: Hotel) {
  return queryOptions({
    queryKey: keyOfRooms(pbx.id),
    queryFn: async ({ signal }) => {
      const { results } = unwrapResponse(
        await getHotelGateway().listRooms(pbx.uuid, { limit: MOST_ROOMS }, { signal }),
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

export function linesQuery({ pbx }: Pick<Hotel, 'pbx'>) {
  return queryOptions({
    queryKey: [...extensionsQueryKey(pbx.id), 'hotel'],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().extensions.getExtensionLines(pbx.id, {}, { signal })).results,
  })
}

/**
 * For `Loaded`: the rooms by their numbers, once everything is known that they need. Live ones are polled, and a poll
 * that fails takes them away until one succeeds.
 */
export function useRooms(hotel: Hotel, { isLive = false } = {}) {
  const { data: lines, ...askedLines } = useQuery({
    ...linesQuery(hotel),
    ...(isLive && {
      // Rooms without the numbers of their lines are not shown.
      refetchInterval: ({ state }: { state: { data: unknown } }) =>
        state.data ? ASK_FOR_LINES_EVERY_MS : ASK_EVERY_MS,
    }),
  })
  const rooms = useQuery({
    ...roomsQuery(hotel),
    ...(isLive && { refetchInterval: ASK_EVERY_MS }),
    select: useCallback((found: HotelRoom[]) => joinWithLines(found, lines), [lines]),
  })
  return {
    data: isLive && rooms.isError ? undefined : (rooms.data ?? undefined),
    /** The rooms of the last successful response, also while polls fail. */
    lastKnown: rooms.data ?? undefined,
    error: rooms.error ?? askedLines.error,
    errorUpdateCount: rooms.errorUpdateCount + askedLines.errorUpdateCount,
    refetch: async () => {
      const answers = await Promise.all([askedLines.refetch(), rooms.refetch()])
      return { isError: answers.some(({ isError }) => isError) }
    },
  }
}

const collator = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' })

/** Nothing while a room still waits for the number of its line: many would go by the same empty name. */
export function joinWithLines(rooms: HotelRoom[], lines: ExtensionLine[] | undefined): Room[] | null {
  const findLine = indexLines(lines)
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

/** Finds a line by its uuid, which the gateway may write in other letters. */
export function indexLines(lines: readonly ExtensionLine[] = []) {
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

/** The same in every answer, and that of no line. */
function createId(lineUuid: string): number {
  let hash = 0
  for (const letter of lineUuid) hash = (hash * 31 + letter.charCodeAt(0)) | 0
  return -(Math.abs(hash) + 1)
}

/** Rooms without a number stand last. */
function compareNumbers({ number }: Room, other: Room): number {
  if (!number || !other.number) return Number(!number) - Number(!other.number)
  return collator.compare(number, other.number)
}

/** Whether the guest has left: setting this status cancels the room's wake-up calls. */
export function isVacated(status: number): boolean {
  return status === RoomStatus.Clean || status === RoomStatus.Inspected
}

/** Fetches the rooms again, and returns a function that finds the current status of a room. */
export async function fetchRoomStatuses(hotel: Hotel): Promise<(room: Room) => number> {
  const current = await refetchList(roomsQuery(hotel))
  const statuses = new Map(current.map(room => [getLineUuid(room), getStatus(room)]))
  return ({ lineUuid, status }) => statuses.get(lineUuid) ?? status
}

/** Fetches the rooms again, and returns those that have become Clean or Inspected since they looked like this. */
export async function fetchVacatedRooms(hotel: Hotel, rooms: readonly Room[]): Promise<Room[]> {
  const findStatus = await fetchRoomStatuses(hotel)
  return rooms.filter(room => {
    const now = findStatus(room)
    return now !== room.status && isVacated(now)
  })
}

export function useChangeRoomStatus({ pbx }: Hotel) {
  const { t } = useTranslation()
  return useMutation({
    mutationFn: async ({ room, status }: { room: Room; status: RoomStatus }) =>
      unwrapResponse(await getHotelGateway().updateRoom(room.lineUuid, { status })),
    onSuccess: async (changed, { room, status }) => {
      // A poll that is under way may have been answered before.
      await queryClient.cancelQueries({ queryKey: keyOfRooms(pbx.id) })
      queryClient.setQueryData(keyOfRooms(pbx.id), (rooms: HotelRoom[] | undefined) =>
        rooms?.map(entry =>
          getLineUuid(entry) === room.lineUuid ? { ...entry, ...changed, status_code: status } : entry,
        ),
      )
      hotelToastAdapter.create({ type: 'success', title: t('hotels.dashboard.roomDetail.statusUpdated') })
      // The service cancels and clears what belonged to the guest.
      void queryClient.invalidateQueries({ queryKey: keyOfWakeups(pbx.id) })
      void queryClient.invalidateQueries({ queryKey: keyOfRoomVoicemails(pbx.id) })
    },
    onError: failure =>
      hotelToastAdapter.create({
        type: 'error',
        title: t('hotels.dashboard.roomDetail.statusUpdateFailed'),
        description: formatRejection(failure),
      }),
  })
}

export function useResetAllRooms({ pbx }: Hotel) {
  const { t } = useTranslation()
  return useMutation({
    mutationFn: async () =>
      unwrapResponse(await getHotelGateway().resetAllRooms(pbx.uuid, { status: RoomStatus.Dirty })),
    onSuccess: answer => {
      const title = t('hotels.dashboard.resetRoomsSuccess', { count: answer?.updated ?? 0 })
      hotelToastAdapter.create({ type: 'success', title })
      void queryClient.invalidateQueries({ queryKey: keyOfRooms(pbx.id) })
    },
    onError: failure =>
      hotelToastAdapter.create({
        type: 'error',
        title: t('hotels.dashboard.resetRoomsFailed'),
        description: formatRejection(failure),
      }),
  })
}
