// Queries for the setup of a PBX, and for the options of its fields.
import { queryOptions } from '@tanstack/react-query'
import { STAFF_PBX_RECORD_KEY_PREFIX } from '@/core/cache/query-keys'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { ProviderGateway } from '@/core/service/staff-pbx-settings'
import { getApiFamilies } from '@/core/session/use-api'

const PAGE_SIZE = 500
const OPTIONS_STALE_TIME_MS = 5 * 60_000
const PHONE_NUMBER_STALE_TIME_MS = 30 * 60_000
const PHONE_NUMBER_CACHE_TIME_MS = 60 * 60_000
/** Longer than usual, because a PBX may have thousands of numbers. */
export const PHONE_NUMBERS_REQUEST_TIMEOUT_MS = 90_000

export function staffPbxRecordQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...STAFF_PBX_RECORD_KEY_PREFIX, pbxId],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().staffPbxSettings.getPbx(pbxId, { signal })),
    retry: false,
  })
}

/** Creates the query for all gateways. Gateways in use that the list lacks are fetched one by one. */
export function allProviderGatewaysQuery(inUse: readonly number[]) {
  return queryOptions({
    queryKey: ['providerGatewaysV2', inUse],
    queryFn: async ({ signal }) => {
      const { getProviderGateways, getProviderGateway } = getApiFamilies().staffPbxSettings
      const gateways: ProviderGateway[] = []
      for (let hasMore = true; hasMore; ) {
        const query = { limit: PAGE_SIZE, offset: gateways.length || undefined }
        const { results, next } = unwrapResponse(await getProviderGateways(query, { signal }))
        gateways.push(...results)
        hasMore = next !== null && results.length > 0
      }
      const missing = inUse.filter(id => !gateways.some(gateway => gateway.id === id))
      const responses = await Promise.all(missing.map(id => getProviderGateway(id, { signal })))
      return [...gateways, ...responses.flatMap(response => (response.ok ? [response.data] : []))]
    },
    staleTime: OPTIONS_STALE_TIME_MS,
    retry: false,
  })
}

export function serverGroupsQuery() {
  return queryOptions({
    queryKey: ['serverGroupsV2'],
    queryFn: async ({ signal }) =>
      unwrapResponse(
        await getApiFamilies().staffPbxSettings.getServerGroups({ limit: PAGE_SIZE }, { signal }),
      ).results,
    staleTime: OPTIONS_STALE_TIME_MS,
    retry: false,
  })
}

/** Creates the query that finds the record of a phone number. Its data is `null` if the PBX doesn't have the number. */
export function phoneNumberRecordByNumberQuery(pbxId: number, value: string) {
  return queryOptions({
    queryKey: ['phoneNumbers', 'selectedNumber', pbxId, value],
    queryFn: async ({ signal }) => {
      const query = { pbx_id: pbxId, number: toNationalDigits(value), limit: 1 }
      const options = { signal, timeout: PHONE_NUMBERS_REQUEST_TIMEOUT_MS }
      return unwrapResponse(await getApiFamilies().phoneNumbers.list(query, options)).results[0] ?? null
    },
    staleTime: PHONE_NUMBER_STALE_TIME_MS,
    gcTime: PHONE_NUMBER_CACHE_TIME_MS,
  })
}

export function toNationalDigits(number: string): string {
  const digits = number.replace(/\D/g, '')
  return digits.length === 11 && digits.startsWith('1') ? digits.slice(1) : digits
}
