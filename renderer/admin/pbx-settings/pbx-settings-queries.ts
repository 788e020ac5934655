// Queries for the setup of a PBX, and for the options of its fields.
import { queryOptions } from '@tanstack/react-query'
import { PBX_SETUP_QUERY_KEY } from '@/core/cache/query-keys'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { ProviderGateway } from '@/core/service/pbx-setup'
import { getApiFamilies } from '@/core/session/use-api'

const MOST_AT_ONCE = 500
const LOOKUP_FRESH_MS = 5 * 60_000
const NUMBER_FRESH_MS = 30 * 60_000
const NUMBER_KEPT_MS = 60 * 60_000
/** Longer than usual, because a PBX may have thousands of numbers. */
export const PHONE_NUMBERS_REQUEST_TIMEOUT_MS = 90_000

export function pbxSetupQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...PBX_SETUP_QUERY_KEY, pbxId],
    queryFn: async ({ signal }) => unwrapResponse(await getApiFamilies().pbxSetup.getPbx(pbxId, { signal })),
    retry: false,
  })
}

/** Creates the query for all gateways. Gateways in use that the list lacks are fetched one by one. */
export function providerGatewaysQuery(inUse: readonly number[]) {
  return queryOptions({
    queryKey: ['providerGatewaysV2', inUse],
    queryFn: async ({ signal }) => {
      const { getProviderGateways, getProviderGateway } = getApiFamilies().pbxSetup
      const gateways: ProviderGateway[] = []
      for (let hasMore = true; hasMore; ) {
        const query = { limit: MOST_AT_ONCE, offset: gateways.length || undefined }
        const { results, next } = unwrapResponse(await getProviderGateways(query, { signal }))
        gateways.push(...results)
        hasMore = next !== null && results.length > 0
      }
      const missing = inUse.filter(id => !gateways.some(gateway => gateway.id === id))
      const found = await Promise.all(missing.map(id => getProviderGateway(id, { signal })))
      return [...gateways, ...found.flatMap(answer => (answer.ok ? [answer.data] : []))]
    },
    staleTime: LOOKUP_FRESH_MS,
    retry: false,
  })
}

export function serverGroupsQuery() {
  return queryOptions({
    queryKey: ['serverGroupsV2'],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().pbxSetup.getServerGroups({ limit: MOST_AT_ONCE }, { signal }))
        .results,
    staleTime: LOOKUP_FRESH_MS,
    retry: false,
  })
}

/** Creates the query for a single phone number. Its data is `null` if the PBX doesn't have the number. */
export function pbxPhoneNumberQuery(pbxId: number, value: string) {
  return queryOptions({
    queryKey: ['phoneNumbers', 'selectedNumber', pbxId, value],
    queryFn: async ({ signal }) => {
      const query = { pbx_id: pbxId, number: toNationalDigits(value), limit: 1 }
      const options = { signal, timeout: PHONE_NUMBERS_REQUEST_TIMEOUT_MS }
      return unwrapResponse(await getApiFamilies().phoneNumbers.list(query, options)).results[0] ?? null
    },
    staleTime: NUMBER_FRESH_MS,
    gcTime: NUMBER_KEPT_MS,
  })
}

export function toNationalDigits(number: string): string {
  const digits = number.replace(/\D/g, '')
  return digits.length === 11 && digits.startsWith('1') ? digits.slice(1) : digits
}
