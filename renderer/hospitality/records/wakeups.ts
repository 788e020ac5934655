// The calls that wake the guests of a hotel. One list answers for all: the rooms' buttons and what opens from them.
import { queryOptions, useMutation, useQuery } from '@tanstack/react-query'
import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'
import { queryClient } from '@/core/cache/query-client'
import { isRejected } from '@/core/http/create-once'
import { formatRejection } from '@/core/http/rejection'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { WakeupCall } from '@/core/service/hotels'
import { hotelToastAdapter } from '../hotel-toasts'
import { getHotelGateway, type Hotel, keyOfRooms, keyOfWakeups, refetchList } from './hotel'
import { readAllPages } from './read-all-pages'
import type { Room } from './rooms'

export interface Wakeup {
  id: string
  lineUuid: string
  roomNumber: string
  /** ISO 8601; empty where the service does not tell it. */
  at: string
  /** See `getWakeupStatus`. */
  status: string
}

/** What the calls of a room come to: one that still has to be answered, or only answered ones. */
export type WakeupTone = 'tried' | 'cleared' | undefined

const PAGE_SIZE = 500
const ASK_EVERY_MS = 30_000
const HISTORY_FRESH_MS = 120_000
const MINUTE_MS = 60_000

function wakeupsQuery({ pbx }: Hotel) {
  return queryOptions({
    queryKey: keyOfWakeups(pbx.id),
    queryFn: async ({ signal }) => {
      const calls = await readAllPages(PAGE_SIZE, query =>
        getHotelGateway().listWakeupCalls(pbx.uuid, query, { signal }),
      )
      return calls.map(toWakeup)
    },
    staleTime: ASK_EVERY_MS,
    refetchInterval: ASK_EVERY_MS,
    refetchOnWindowFocus: false,
  })
}

/** All that there have ever been, the cancelled ones too. */
export function wakeupHistoryQuery({ pbx }: Hotel) {
  return queryOptions({
    queryKey: [...keyOfWakeups(pbx.id), 'history'],
    queryFn: ({ signal }) =>
      readAllPages(PAGE_SIZE, query =>
        getHotelGateway().listWakeupCalls(pbx.uuid, { ...query, include_deleted: true }, { signal }),
      ),
    staleTime: HISTORY_FRESH_MS,
    refetchOnWindowFocus: false,
  })
}

export function useWakeups(hotel: Hotel) {
  return useQuery(wakeupsQuery(hotel))
}

/** Those of one room, the earliest first. */
export function useRoomWakeups(hotel: Hotel, room: Room) {
  return useQuery({
    ...wakeupsQuery(hotel),
    select: useCallback((wakeups: Wakeup[]) => groupByRoom(wakeups)(room), [room]),
  })
}

function toWakeup(call: WakeupCall): Wakeup {
  return {
    id: call.uuid,
    lineUuid: call.extension_uuid ?? '',
    roomNumber: call.room_number ?? '',
    at: getWakeupInstant(call),
    status: getWakeupStatus(call),
  }
}

/** ISO 8601; empty where the service does not tell it. */
export function getWakeupInstant({ wakeup_timestamp: told, wuc_timestamp }: WakeupCall): string {
  return told?.iso_8601_utc || told?.timestamp || wuc_timestamp || ''
}

/** Tried: the phone has rung and nobody has answered. Cleared: the guest is awake. Later services may know others. */
export function getWakeupStatus({ display_status, deleted_at, done, status }: WakeupCall): string {
  if (display_status) return display_status
  if (deleted_at != null) return 'canceled'
  if (status !== 1) return 'scheduled'
  return done ? 'cleared' : 'tried'
}

type NamedRoom = Pick<Room, 'lineUuid' | 'number' | 'name'>

/** Finds the calls of a room that were not cancelled, the earliest first. */
export function groupByRoom(wakeups: readonly Wakeup[]): (room: NamedRoom) => Wakeup[] {
  const groups = new Map<string, Wakeup[]>()
  for (const wakeup of wakeups) {
    if (!['scheduled', 'tried', 'cleared'].includes(wakeup.status)) continue
    for (const key of [simplify(wakeup.lineUuid), simplify(wakeup.roomNumber)]) {
      if (key) groups.set(key, [...(groups.get(key) ?? []), wakeup])
    }
  }
  return ({ lineUuid, number, name }) => {
    const found = new Set([lineUuid, number, name].flatMap(key => groups.get(simplify(key)) ?? []))
    return [...found].sort((one, other) => (one.at < other.at ? -1 : Number(one.at > other.at)))
  }
}

/** Room 007 is room 7. */
function simplify(name: string): string {
  return name
    .trim()
    .replace(/^0+(?=\d)/, '')
    .toLowerCase()
}

export function getWakeupTone(wakeups: readonly Wakeup[]): WakeupTone {
  if (wakeups.some(({ status }) => status !== 'cleared')) return 'tried'
  return wakeups.length > 0 ? 'cleared' : undefined
}

interface WakeupChange<Change, Answer> {
  send: (change: Change) => Promise<Answer>
  /** What is said after it, and what when it has failed. */
  done: (answer: Answer) => string
  failed: string
}

/** Afterwards the calls are asked for anew, and so are the rooms that count them: a failure may be only a lost answer. */
function useWakeupChange<Change, Answer>(
  { pbx }: Hotel,
  { send, done, failed }: WakeupChange<Change, Answer>,
) {
  return useMutation({
    mutationFn: send,
    onSuccess: answer => hotelToastAdapter.create({ type: 'success', title: done(answer) }),
    onError: failure =>
      hotelToastAdapter.create({ type: 'error', title: failed, description: formatRejection(failure) }),
    onSettled: () => {
      void queryClient.invalidateQueries({ queryKey: keyOfWakeups(pbx.id) })
      void queryClient.invalidateQueries({ queryKey: keyOfRooms(pbx.id) })
    },
  })
}

/**
 * Fetches the calls again, and returns a function that tells whether a room already has one at that minute: from a
 * colleague, or from a request whose response got lost.
 */
export async function fetchScheduledCalls(hotel: Hotel): Promise<(room: Room, at: Date) => boolean> {
  const findWakeups = groupByRoom(await refetchList(wakeupsQuery(hotel)))
  const getMinute = (time: number) => Math.floor(time / MINUTE_MS)
  return (room, at) =>
    findWakeups(room).some(
      wakeup => wakeup.status === 'scheduled' && getMinute(Date.parse(wakeup.at)) === getMinute(at.getTime()),
    )
}

/** Resolves if the service has scheduled the calls although its response was lost, and throws the failure otherwise. */
export async function confirmScheduled(
  hotel: Hotel,
  calls: readonly { room: Room; at: Date }[],
  failure: unknown,
): Promise<undefined> {
  const isScheduled = isRejected(failure)
    ? undefined
    : await fetchScheduledCalls(hotel).catch(() => undefined)
  if (!isScheduled || !calls.every(({ room, at }) => isScheduled(room, at))) throw failure
}

export function useScheduleWakeup(hotel: Hotel) {
  const { t } = useTranslation()
  return useWakeupChange(hotel, {
    send: async ({ room, at }: { room: Room; at: Date }) => {
      const isScheduled = await fetchScheduledCalls(hotel)
      if (isScheduled(room, at)) return
      await getHotelGateway()
        .createWakeupCalls(hotel.pbx.uuid, {
          pbx_uuid: hotel.pbx.uuid,
          extension_uuid: room.lineUuid,
          wuc_timestamp: at.toISOString(),
        })
        .then(unwrapResponse)
        .catch(failure => confirmScheduled(hotel, [{ room, at }], failure))
    },
    done: () => t('hotels.dashboard.wakeupPopover.scheduleSuccess'),
    failed: t('hotels.dashboard.wakeupPopover.scheduleFailed'),
  })
}

export function useCancelWakeup(hotel: Hotel) {
  const { t } = useTranslation()
  return useWakeupChange(hotel, {
    send: async ({ id }: Wakeup) => {
      unwrapResponse(await getHotelGateway().deleteWakeupCall(id))
      // Nobody can cancel it again before the list is told anew.
      queryClient.setQueryData(wakeupsQuery(hotel).queryKey, known => known?.filter(call => call.id !== id))
    },
    done: () => t('hotels.wakeupScheduler.cancelSuccess'),
    failed: t('hotels.wakeupScheduler.cancelFailed'),
  })
}

/** All of one room. */
export function useClearWakeups(hotel: Hotel) {
  const { t } = useTranslation()
  return useWakeupChange(hotel, {
    send: async ({ lineUuid }: Room) =>
      unwrapResponse(await getHotelGateway().clearWakeupCalls(hotel.pbx.uuid, { extension_uuid: lineUuid })),
    done: answer => {
      const count = answer?.deleted ?? 0
      return t('hotels.dashboard.wakeupPopover.clearAllSuccess', { count, suffix: count === 1 ? '' : 's' })
    },
    failed: t('hotels.dashboard.wakeupPopover.clearAllFailed'),
  })
}
