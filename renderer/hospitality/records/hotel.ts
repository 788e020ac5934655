import type { FetchQueryOptions, QueryKey } from '@tanstack/react-query'
import { queryClient } from '@/core/cache/query-client'
import { createHotelGatewayApi } from '@/core/service/hotels'
import type { Pbx } from '@/core/service/pbxes'
import { getGatewayTransport } from '@/core/session/gateway-client'
import type { HotelPermissions } from '../hotel-permissions'

/** The current PBX as a hotel, with what all parts of a hotel page need. */
export interface CurrentHotel {
  pbx: Pick<Pbx, 'id' | 'uuid'>
  /** The hotel's time zone, which applies to wake-up calls. */
  timeZone: string
  /** The permissions of the user. */
  permissions: HotelPermissions
}

let gateway: ReturnType<typeof createHotelGatewayApi> | undefined

export function getHotelGatewayApi() {
  gateway ??= createHotelGatewayApi(getGatewayTransport())
  return gateway
}

// These query keys are shared, since one change often affects several lists.
export const getHotelRoomsQueryKey = (pbxId: number) => ['hotelRooms', pbxId]
export const getWakeupCallsQueryKey = (pbxId: number) => ['hotelWakeupCalls', pbxId]
export const getHotelVoicemailsKeyPrefix = (pbxId: number) => ['hotelVoicemails', pbxId]

/**
 * Refetches a query. Cancels a pending request first, since its response may be older than a colleague's last change.
 */
export async function cancelAndRefetchQuery<Data, Failure, Key extends QueryKey>(
  query: FetchQueryOptions<Data, Failure, Data, Key>,
): Promise<Data> {
  await queryClient.cancelQueries({ queryKey: query.queryKey, exact: true })
  return queryClient.fetchQuery({ ...query, staleTime: 0 })
}
