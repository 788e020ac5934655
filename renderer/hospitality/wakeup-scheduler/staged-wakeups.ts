// Wake-up calls that somebody has put together, and that the service doesn't know yet.
import { useMutation } from '@tanstack/react-query'
import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { queryClient } from '@/core/cache/query-client'
import { formatRefusal } from '@/core/http/refusal'
import { takeAnswer } from '@/core/http/take-answer'
import { findWakeupInstant } from '../clock/wakeup-instant'
import { hotelToastAdapter } from '../hotel-toasts'
import { getHotelGateway, type Hotel, keyOfRooms, keyOfWakeups } from '../records/hotel'
import type { Room } from '../records/rooms'
import { wakeupsQuery } from '../records/wakeups'

export interface StagedWakeup {
  /** The same room may be there twice, at the same time. */
  id: number
  room: Room
  /** By the clock of the hotel: 2027-03-28, 07:00. */
  day: string
  time: string
}

interface TimedWakeup {
  staged: StagedWakeup
  at: Date
}

/** As many as the service takes at once. */
const AT_ONCE = 25

/** Tells what was accepted as soon as it was: if a later part is refused, nobody is to be woken twice. */
export function useApplyStaged(hotel: Hotel, onAccepted: (accepted: readonly StagedWakeup[]) => void) {
  const { t } = useTranslation()
  const { pbx, timeZone } = hotel
  /** The service was asked for these, and has not agreed: perhaps only its answer got lost. */
  const doubtful = useRef<readonly StagedWakeup[]>([])
  const sending = useMutation({
    mutationFn: async (calls: TimedWakeup[]) => {
      const arrived = await findArrived(
        hotel,
        calls.filter(({ staged }) => doubtful.current.includes(staged)),
      )
      onAccepted(arrived.map(({ staged }) => staged))
      const missing = calls.filter(call => !arrived.includes(call))
      let created = arrived.length
      for (let start = 0; start < missing.length; start += AT_ONCE) {
        const part = missing.slice(start, start + AT_ONCE)
        doubtful.current = part.map(({ staged }) => staged)
        const sent = part.map(({ staged, at }) => ({
          pbx_uuid: pbx.uuid,
          extension_uuid: staged.room.lineUuid,
          wuc_timestamp: at.toISOString(),
        }))
        const answer = takeAnswer(await getHotelGateway().createWakeupCalls(pbx.uuid, sent))
        created += answer?.created ?? answer?.wakeup_calls?.length ?? part.length
        onAccepted(part.map(({ staged }) => staged))
      }
      return created
    },
    onSuccess: count => {
      const suffix = count === 1 ? '' : 's'
      const title = t('hotels.wakeupScheduler.scheduleSuccess', { count, suffix })
      hotelToastAdapter.create({ type: 'success', title })
    },
    onError: failure =>
      hotelToastAdapter.create({
        type: 'error',
        title: t('hotels.wakeupScheduler.scheduleFailed'),
        description: formatRefusal(failure),
      }),
    onSettled: () => {
      void queryClient.invalidateQueries({ queryKey: keyOfWakeups(pbx.id) })
      void queryClient.invalidateQueries({ queryKey: keyOfRooms(pbx.id) })
    },
  })

  /** All of them, or none where one has a time that never comes. */
  const apply = (all: readonly StagedWakeup[]) => {
    const calls: TimedWakeup[] = []
    for (const staged of all) {
      const { day, time, room } = staged
      const at = findWakeupInstant(t, { day, time, timeZone, room: room.number })
      if (!at) return
      calls.push({ staged, at })
    }
    if (calls.length > 0) sending.mutate(calls)
  }
  return { apply, isApplying: sending.isPending }
}

async function findArrived(hotel: Hotel, calls: readonly TimedWakeup[]): Promise<readonly TimedWakeup[]> {
  if (calls.length === 0) return calls
  const known = await queryClient.fetchQuery({ ...wakeupsQuery(hotel), staleTime: 0 })
  const describe = (lineUuid: string, at: number) => `${lineUuid.toLowerCase()} ${at}`
  const scheduled = new Set(
    known
      .filter(({ status }) => status === 'scheduled')
      .map(({ lineUuid, at }) => describe(lineUuid, Date.parse(at))),
  )
  return calls.filter(({ staged, at }) => scheduled.has(describe(staged.room.lineUuid, at.getTime())))
}
