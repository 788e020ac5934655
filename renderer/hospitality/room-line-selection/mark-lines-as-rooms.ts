// Changes which lines of the hotel are rooms.
import { useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { queryClient } from '@/core/cache/query-client'
import { formatApiError } from '@/core/http/api-error-details'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { ExtensionLine } from '@/core/service/extensions'
import { getApiFamilies } from '@/core/session/use-api'
import { hotelToastAdapter } from '../hotel-toasts'
import { type CurrentHotel, getHotelRoomsQueryKey } from '../records/hotel'
import { hotelPbxLinesQuery } from '../records/rooms'

type Pbx = CurrentHotel['pbx']

/** Called after a failure too, because the service may have changed some lines before it. */
function invalidateRooms(pbx: Pbx): void {
  // The refetches aren't awaited, so a mutation stops being pending, and the controls are enabled
  // again, without waiting for them.
  void queryClient.invalidateQueries({ queryKey: hotelPbxLinesQuery({ pbx }).queryKey })
  // The rooms are cached under their own key, so invalidating the lines alone would leave them
  // outdated.
  void queryClient.invalidateQueries({ queryKey: getHotelRoomsQueryKey(pbx.id) })
}

/**
 * Marks a line as a room, or removes the mark. The list shows the change immediately, and reverts it if the request
 * fails.
 */
export function useToggleLineAsRoom(pbx: Pbx) {
  const { t } = useTranslation()
  const { queryKey } = hotelPbxLinesQuery({ pbx })
  // Replaces the changed line with a copy. The mutation's variables still hold the old object, and
  // the callbacks below depend on its old mark. If the lines aren't cached, nothing is written.
  const updateCachedLine = (id: number, hospitality: boolean) =>
    queryClient.setQueryData(queryKey, lines =>
      lines?.map(line => (line.id === id ? { ...line, hospitality } : line)),
    )
  return useMutation({
    // `hospitality` is the mark before the click, so its opposite is sent.
    mutationFn: async ({ id, hospitality }: ExtensionLine) =>
      unwrapResponse(await getApiFamilies().extensions.updateExtension(id, { hospitality: !hospitality })),
    onMutate: async ({ id, hospitality }) => {
      // Must finish before the cache is changed, since a fetch already under way could otherwise
      // overwrite the new mark with the old one.
      await queryClient.cancelQueries({ queryKey })
      updateCachedLine(id, !hospitality)
    },
    // Here too `hospitality` is the old mark: if it was true, the line has just been deactivated.
    onSuccess: (_response, { number: roomNumber, hospitality }) => {
      const action = t(`hotels.settings.${hospitality ? 'deactivated' : 'activated'}`)
      hotelToastAdapter.create({
        type: 'success',
        title: t('hotels.settings.roomToggleStatus', { roomNumber, action }),
      })
    },
    // Restores the mark of this line alone, and leaves the other cached lines as they are.
    onError: (error, { id, hospitality }) => {
      updateCachedLine(id, hospitality)
      hotelToastAdapter.create({
        type: 'error',
        title: t('hotels.settings.toggleHospitalityFailed'),
        description: formatApiError(error),
      })
    },
    onSettled: () => invalidateRooms(pbx),
  })
}

/** Marks many lines as rooms, or removes the marks. The service may need a minute for this. */
export function useMarkLinesAsRooms(pbx: Pbx) {
  const { t } = useTranslation()
  return useMutation({
    // The timeout of 90 seconds leaves room beyond the minute that the service may need.
    mutationFn: async ({ ids, isActive }: { ids: number[]; isActive: boolean }) =>
      unwrapResponse(
        await getApiFamilies().extensions.changeRooms(
          { extension_ids: ids, hospitality: isActive },
          { timeout: 90_000 },
        ),
      ),
    // A successful response can still report failures, and these take precedence: with 4 updated
    // and 1 failed, the toast is an error about 1 room. With 3 updated and none failed, it reports
    // 3 rooms. If both counts are 0, it says that no change was needed.
    onSuccess: ({ updated_count, failed_count }, { isActive }) => {
      const action = t(`hotels.settings.${isActive ? 'activated' : 'deactivated'}`)
      const count = failed_count || updated_count
      const values = { count, suffix: count === 1 ? '' : 's', action }
      if (failed_count > 0) {
        const title = t(
          'hotels.settings.bulkTogglePartialFailure',
          'Failed to update {{count}} room{{suffix}}',
          values,
        )
        hotelToastAdapter.create({ type: 'error', title })
      } else if (updated_count === 0) {
        const title = t('hotels.settings.noRoomUpdatesNeeded', 'No room activation changes were needed')
        hotelToastAdapter.create({ type: 'info', title })
      } else {
        const title = t('hotels.settings.bulkRoomToggleStatus', '{{count}} room{{suffix}} {{action}}', values)
        hotelToastAdapter.create({ type: 'success', title })
      }
    },
    // Nothing is reverted here, because the bulk change doesn't alter the cache in advance. The
    // refetch shows what was really changed.
    onError: error => {
      const title = t('hotels.settings.bulkToggleHospitalityFailed', 'Failed to update room activation')
      hotelToastAdapter.create({ type: 'error', title, description: formatApiError(error) })
    },
    onSettled: () => invalidateRooms(pbx),
  })
}
