/*
 * Loads the hotel settings of a PBX and saves the time of its daily room reset. The mutation
 * writes the saved time into the cache entry of the query, so both must use the same key.
 */
import { queryOptions, useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { updateCachedRecord } from '@/core/cache/saved-record'
import { formatApiError } from '@/core/http/api-error-details'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { getTimeOptions } from '../clock/time-options'
import { hotelToastAdapter } from '../hotel-toasts'
import { type CurrentHotel, getHotelGatewayApi } from '../records/hotel'

type Pbx = CurrentHotel['pbx']

export function hotelSettingsQuery(pbx: Pbx) {
  return queryOptions({
    queryKey: ['hotelSettings', pbx.id],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getHotelGatewayApi().getSettings(pbx.uuid, { signal })),
    retry: false,
  })
}

/** Saves the time of the daily reset, such as "05:00:00", or `null` if rooms are reset manually. */
export function useSaveRoomResetSchedule(pbx: Pbx) {
  const { t, i18n } = useTranslation()
  const { queryKey } = hotelSettingsQuery(pbx)
  return useMutation({
    mutationFn: async (time: string | null) =>
      unwrapResponse(await getHotelGatewayApi().changeSettings(pbx.uuid, { reset_schedule: time })),
    onSuccess: async (_response, time) => {
      // The options have no seconds: "05:00" is compared as "05:00:00". A time that isn't among
      // the options is shown as it was saved.
      const label = getTimeOptions(i18n.language).find(({ value }) => `${value}:00` === time)?.label ?? time
      hotelToastAdapter.create({
        type: 'success',
        title: time
          ? t('hotels.settings.dailyResetAt', { time: label })
          : t('hotels.settings.manualResetEnabled'),
      })
      // Awaited, so `mutateAsync` resolves after this update, and its caller can rely on the cache
      // being written.
      await updateCachedRecord(queryKey, { reset_schedule: time })
    },
    onError: error =>
      hotelToastAdapter.create({
        type: 'error',
        title: t('hotels.settings.scheduleSaveFailed'),
        description: formatApiError(error),
      }),
  })
}
