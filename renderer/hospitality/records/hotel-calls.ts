// Queries for the incoming calls of the hotel and the emergency calls of its guests.
import { queryOptions } from '@tanstack/react-query'
import { createPollingInterval } from '@/core/cache/query-client'
import { CallDirection } from '@/core/formats/call-records'
import { formatPartyNumber } from '@/core/formats/phone-numbers'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { getApiFamilies } from '@/core/session/use-api'
import type { CurrentHotel } from './hotel'

export const CALL_POLL_INTERVAL_SECONDS = 60
const POLL_INTERVAL_MS = CALL_POLL_INTERVAL_SECONDS * 1000
const refetchInterval = createPollingInterval(POLL_INTERVAL_MS, { intervalUntilLoaded: POLL_INTERVAL_MS })
const MAX_CALLS = 100

interface IncomingCall {
  id: number
  number: string
  name: string
  at: string
  destination: string
}

/** Creates the query for the latest incoming calls, the newest first. */
export function recentIncomingHotelCallsQuery({ pbx }: CurrentHotel) {
  return queryOptions({
    queryKey: ['hotelIncomingCalls', pbx.id],
    queryFn: async ({ signal }) => {
      const query = {
        pbx_ids: pbx.id,
        directions: [CallDirection.Inbound],
        types: ['standard' as const],
        limit: MAX_CALLS,
        ordering: '-started_at',
      }
      const { results } = unwrapResponse(await getApiFamilies().hotels.listIncomingCalls(query, { signal }))
      return results.slice(0, MAX_CALLS).map(
        ({ id, from, to, started_at }): IncomingCall => ({
          id,
          number: formatPartyNumber(from),
          name: from.caller_id || from.user?.name || from.extension?.name || '',
          at: started_at,
          destination: to.extension?.number || to.phone_number?.number || '',
        }),
      )
    },
    refetchInterval,
  })
}

/** Creates the query for the emergency calls. The service returns those of the last seven days. */
export function hotelEmergencyCallsQuery({ pbx }: CurrentHotel) {
  return queryOptions({
    queryKey: ['hotelEmergencyCalls', pbx.id],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().hotels.listEmergencyCalls({ pbx_id: pbx.id }, { signal }))
        .results,
    refetchInterval,
  })
}
