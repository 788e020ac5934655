// The latest voicemails of a room, as shown in its popover.
import { queryOptions, useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { createPollingInterval, queryClient } from '@/core/cache/query-client'
import { formatApiError } from '@/core/http/api-error-details'
import { sendChangeAndRetryIfLost } from '@/core/http/retry-lost-request'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { RoomVoicemail } from '@/core/service/hotels'
import { getApiFamilies } from '@/core/session/use-api'
import { hotelToastAdapter } from '../hotel-toasts'
import {
  type CurrentHotel,
  cancelAndRefetchQuery,
  getHotelRoomsQueryKey,
  getHotelVoicemailsKeyPrefix,
} from './hotel'
import type { Room } from './rooms'

const MAX_VOICEMAILS = 4
const POLL_INTERVAL_MS = 30_000

/** Creates the query for the latest voicemails of a room. */
export function latestVoicemailsOfRoomQuery({ pbx }: CurrentHotel, { id }: Room) {
  return queryOptions({
    queryKey: [...getHotelVoicemailsKeyPrefix(pbx.id), id],
    queryFn: async ({ signal }) => {
      // A room without a line, which has a negative ID, has no voicemail box.
      if (id <= 0) return []
      const query = { room_id: id, pbx_id: pbx.id, limit: MAX_VOICEMAILS, ordering: '-created_epoch' }
      return unwrapResponse(await getApiFamilies().hotels.listRoomVoicemails(query, { signal })).results
    },
    staleTime: POLL_INTERVAL_MS,
    refetchInterval: createPollingInterval(POLL_INTERVAL_MS, { intervalUntilLoaded: POLL_INTERVAL_MS }),
  })
}

export function isUnread({ is_unread, read_epoch, read_at }: RoomVoicemail): boolean {
  return is_unread ?? (typeof read_epoch === 'number' ? read_epoch === 0 : !read_at)
}

export function useClearVoicemails(hotel: CurrentHotel) {
  const { pbx } = hotel
  const { t } = useTranslation()
  return useMutation({
    mutationFn: async (room: Room) => {
      const query = latestVoicemailsOfRoomQuery(hotel, room)
      const known = queryClient.getQueryData(query.queryKey) ?? []
      return unwrapResponse(
        await sendChangeAndRetryIfLost(
          () => getApiFamilies().hotels.clearRoomVoicemails({ room_id: room.id, pbx_id: pbx.id }),
          async () => {
            // A repeated request would also delete a voicemail that has arrived since the first one.
            const current = await cancelAndRefetchQuery({ ...query, retry: false })
            const isCleared = !current.some(({ id }) => known.some(voicemail => voicemail.id === id))
            return isCleared ? { cleared_count: Math.max(room.voicemailCount, known.length) } : undefined
          },
        ),
      )
    },
    onSuccess: ({ cleared_count: count }) => {
      const title = t('hotels.dashboard.voicemailPopover.clearAllSuccess', { count })
      hotelToastAdapter.create({ type: 'success', title })
      void queryClient.invalidateQueries({ queryKey: getHotelVoicemailsKeyPrefix(pbx.id) })
      void queryClient.invalidateQueries({ queryKey: getHotelRoomsQueryKey(pbx.id) })
    },
    onError: error =>
      hotelToastAdapter.create({
        type: 'error',
        title: t('hotels.dashboard.voicemailPopover.clearAllFailed'),
        description: formatApiError(error),
      }),
  })
}
