import type { FetchQueryOptions, QueryKey } from '@tanstack/react-query'
import { queryClient } from '@/core/cache/query-client'
import { createHotelGateway } from '@/core/service/hotels'
import type { Pbx } from '@/core/service/pbxes'
import { getGatewayTransport } from '@/core/session/gateway-client'
import type { HotelPermissions } from '../hotel-permissions'

/** What everything on a hotel page has to know. */
export interface Hotel {
  pbx: Pick<Pbx, 'id' | 'uuid'>
  /** By whose clocks its guests are woken. */
  timeZone: string
  /** Of whoever looks at the page. */
  permissions: HotelPermissions
}

let gateway: ReturnType<typeof createHotelGateway> | undefined

export function getHotelGateway() {
  gateway ??= createHotelGateway(getGatewayTransport())
  return gateway
}

// One change often moves several of these lists.
export const keyOfRooms = (pbxId: number) => ['hotelRooms', pbxId]
export const keyOfWakeups = (pbxId: number) => ['hotelWakeupCalls', pbxId]
export const keyOfRoomVoicemails = (pbxId: number) => ['hotelVoicemails', pbxId]

/** Fetches a list again. A response that is still pending may be older than a colleague's last change. */
export async function refetchList<Data, Key extends QueryKey>(
  query: FetchQueryOptions<Data, Error, Data, Key>,
): Promise<Data> {
  await queryClient.cancelQueries({ queryKey: query.queryKey, exact: true })
  return queryClient.fetchQuery({ ...query, staleTime: 0 })
}
