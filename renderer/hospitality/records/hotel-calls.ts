// Who has called the hotel, and who has called for help from it.
import { queryOptions } from '@tanstack/react-query'
import { CallDirection } from '@/core/formats/call-records'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { getApiFamilies } from '@/core/session/use-api'
import type { Hotel } from './hotel'

export const CALLS_POLLED_EVERY_SECONDS = 60
const refetchInterval = CALLS_POLLED_EVERY_SECONDS * 1000
const MOST_CALLS = 100

interface IncomingCall {
  id: number
  number: string
  name: string
  at: string
  destination: string
}

/** The newest first. */
export function incomingCallsQuery({ pbx }: Hotel) {
  return queryOptions({
    queryKey: ['hotelIncomingCalls', pbx.id],
    queryFn: async ({ signal }) => {
      const query = {
        pbx_ids: pbx.id,
        directions: [CallDirection.Inbound],
        types: ['standard' as const],
        limit: MOST_CALLS,
        ordering: '-started_at',
      }
      const { results } = unwrapResponse(await getApiFamilies().hotels.listIncomingCalls(query, { signal }))
      return results.slice(0, MOST_CALLS).map(
        ({ id, from, to, started_at }): IncomingCall => ({
          id,
          number: from.formatted || '',
          name: from.caller_id || from.user?.name || from.extension?.name || '',
          at: started_at,
          destination: to.extension?.number || to.phone_number?.number || '',
        }),
      )
    },
    refetchInterval,
  })
}

/** Of the last seven days, which the service counts. */
export function emergencyCallsQuery({ pbx }: Hotel) {
  return queryOptions({
    queryKey: ['hotelEmergencyCalls', pbx.id],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().hotels.listEmergencyCalls({ pbx_id: pbx.id }, { signal }))
        .results,
    refetchInterval,
  })
}
