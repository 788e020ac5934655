// Wake-up calls that the user has added to the pending changes, and that the service doesn't know yet.
import { useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { queryClient } from '@/core/cache/query-client'
import { formatApiError } from '@/core/http/api-error-details'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { openConfirmationDialog } from '@/ui/dialog/confirmation'
import { getWakeupInstantOrShowWarning } from '../clock/wakeup-instant'
import { hotelToastAdapter } from '../hotel-toasts'
import {
  type CurrentHotel,
  getHotelGatewayApi,
  getHotelRoomsQueryKey,
  getWakeupCallsQueryKey,
} from '../records/hotel'
import { fetchNewlyVacatedRooms, type Room } from '../records/rooms'
import { fetchDuplicateWakeupChecker, rethrowUnlessWakeupCallsScheduled } from '../records/wakeups'

export interface StagedWakeup {
  /** Identifies the call until it is sent. */
  id: number
  /** The room as it was when the call was staged. */
  room: Room
  /** Date in the hotel's time zone, such as "2027-03-28". `time` is a time such as "07:00". */
  day: string
  time: string
}

interface TimedWakeup {
  staged: StagedWakeup
  at: Date
}

/** The most calls that the service accepts in one request. */
const MAX_CALLS_PER_REQUEST = 25

/**
 * Returns `apply`, which sends staged calls after checking their times and rooms. `onAccepted` is called after each
 * request, so that only the remaining calls are sent again if a later request fails.
 */
export function useSendStagedWakeups(
  hotel: CurrentHotel,
  onAccepted: (accepted: readonly StagedWakeup[]) => void,
) {
  const { t } = useTranslation()
  const { pbx, timeZone } = hotel
  const onError = (error: unknown) =>
    hotelToastAdapter.create({
      type: 'error',
      title: t('hotels.wakeupScheduler.scheduleFailed'),
      description: formatApiError(error),
    })

  const sending = useMutation({
    mutationFn: async (calls: TimedWakeup[]) => {
      const isScheduled = await fetchDuplicateWakeupChecker(hotel)
      const known = calls.filter(({ staged, at }) => isScheduled(staged.room, at))
      const missing = calls.filter(call => !known.includes(call))
      onAccepted(known.map(({ staged }) => staged))
      let scheduled = known.length
      for (let start = 0; start < missing.length; start += MAX_CALLS_PER_REQUEST) {
        const batch = missing.slice(start, start + MAX_CALLS_PER_REQUEST)
        const sent = batch.map(({ staged, at }) => ({
          pbx_uuid: pbx.uuid,
          extension_uuid: staged.room.lineUuid,
          wuc_timestamp: at.toISOString(),
        }))
        const rooms = batch.map(({ staged: { room }, at }) => ({ room, at }))
        const response = await getHotelGatewayApi()
          .createWakeupCalls(pbx.uuid, sent)
          .then(unwrapResponse)
          .catch(error => rethrowUnlessWakeupCallsScheduled(hotel, rooms, error))
        const created = response?.created ?? response?.wakeup_calls?.length ?? batch.length
        if (created < batch.length) {
          const error = new Error('The service has scheduled only some of the wake-up calls.')
          await rethrowUnlessWakeupCallsScheduled(hotel, rooms, error)
        }
        scheduled += created
        onAccepted(batch.map(({ staged }) => staged))
      }
      return scheduled
    },
    onSuccess: count => {
      const suffix = count === 1 ? '' : 's'
      const title = t('hotels.wakeupScheduler.scheduleSuccess', { count, suffix })
      hotelToastAdapter.create({ type: 'success', title })
    },
    onError,
    onSettled: () => {
      void queryClient.invalidateQueries({ queryKey: getWakeupCallsQueryKey(pbx.id) })
      void queryClient.invalidateQueries({ queryKey: getHotelRoomsQueryKey(pbx.id) })
    },
  })

  /** Returns `undefined`, and shows a warning, if one of the calls has an invalid time. */
  const validateTimes = (all: readonly StagedWakeup[]): TimedWakeup[] | undefined => {
    const calls: TimedWakeup[] = []
    for (const staged of all) {
      const { day, time, room } = staged
      const at = getWakeupInstantOrShowWarning(t, { day, time, timeZone, room: room.number })
      if (!at) return undefined
      calls.push({ staged, at })
    }
    return calls
  }
  const send = (all: readonly StagedWakeup[]) => {
    const calls = validateTimes(all)
    if (calls) sending.mutate(calls)
  }
  const checking = useMutation({
    mutationFn: (all: readonly StagedWakeup[]) =>
      fetchNewlyVacatedRooms(
        hotel,
        all.map(({ room }) => room),
      ),
    onError,
  })
  const sendOrConfirm = (vacated: readonly Room[], all: readonly StagedWakeup[]) => {
    if (vacated.length === 0) return send(all)
    const names = vacated.map(({ number, name }) => number || name || t('hotels.common.placeholder'))
    openConfirmationDialog({
      getTexts: t => ({
        title: t('hotels.wakeupScheduler.vacatedTitle'),
        message: t('hotels.wakeupScheduler.vacatedMessage', { rooms: [...new Set(names)].join(', ') }),
        confirmText: t('hotels.wakeupScheduler.applyChanges'),
        cancelText: t('hotels.dialogs.cancel'),
      }),
      onConfirm: () => send(all),
    })
  }
  const apply = (all: readonly StagedWakeup[]) => {
    // Not called if the user leaves the page during the check, which discards the calls.
    if (validateTimes(all)) checking.mutate(all, { onSuccess: sendOrConfirm })
  }
  return { apply, isApplying: checking.isPending || sending.isPending }
}
