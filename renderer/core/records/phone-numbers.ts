// Queries for phone numbers, which several features use.
import { queryOptions, useInfiniteQuery, useQuery } from '@tanstack/react-query'
import { createInfiniteListQuery } from '@/core/cache/paged-list'
import type { QueryOptionOverrides } from '@/core/cache/query-client'
import { PHONE_NUMBER_DETAILS_KEY_PREFIX, PHONE_NUMBER_LISTS_KEY_PREFIX } from '@/core/cache/query-keys'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { captureException } from '@/core/logging/crash-reports'
import { fetchAllListPages, type Page } from '@/core/service/pagination'
import type { PhoneNumber } from '@/core/service/phone-numbers'
import { getApiFamilies, useApi } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-session'

const PHONE_NUMBER_PAGE_SIZE = 50
/** More phone numbers than any PBX has. Only an endless list, caused by a fault of the service, gets this far. */
const MAX_OFFSET = 50_000
const LIMIT_ERROR_MESSAGE = `⭐️ LimitError: useGetAllPhoneNumbers exceeded page limit [${MAX_OFFSET}] and broke to prevent an infinite loop.`
/** The largest page that the service returns. */
export const MAX_PHONE_NUMBER_PAGE_SIZE = 1500
const NO_PHONE_NUMBERS: Page<PhoneNumber> = { count: 0, next: null, previous: null, results: [] }

function usePhoneNumberPages() {
  const { phoneNumbers } = useApi()
  const pbxId = useUserSession(session => session.pbxId) ?? 0
  const fetchPage = async (
    offset: number,
    {
      signal,
      search,
      limit = PHONE_NUMBER_PAGE_SIZE,
    }: { signal: AbortSignal; search?: string; limit?: number },
  ) => {
    if (pbxId === 0) return NO_PHONE_NUMBERS
    return unwrapResponse(await phoneNumbers.listLegacy({ pbx_id: pbxId, limit, offset, search }, { signal }))
  }
  return { pbxId, fetchPage }
}

/** Returns the phone numbers of the current PBX, up to the largest page that the service returns. */
export function useAllPhoneNumbersSingle() {
  const { pbxId, fetchPage } = usePhoneNumberPages()
  return useQuery({
    queryKey: [...PHONE_NUMBER_LISTS_KEY_PREFIX, 'atOnce', pbxId],
    queryFn: async ({ signal }) =>
      (await fetchPage(0, { signal, limit: MAX_PHONE_NUMBER_PAGE_SIZE })).results,
    retry: false,
  })
}

/** Returns all phone numbers of the current PBX, fetched page by page. */
export function useGetAllPhoneNumbers() {
  const { pbxId, fetchPage } = usePhoneNumberPages()
  return useQuery({
    queryKey: [...PHONE_NUMBER_LISTS_KEY_PREFIX, 'all', pbxId],
    queryFn: async ({ signal }) => {
      const results: PhoneNumber[] = []
      for (let offset = 0; offset <= MAX_OFFSET; offset += PHONE_NUMBER_PAGE_SIZE) {
        const page = await fetchPage(offset, { signal })
        results.push(...page.results)
        if (!page.next) return results
      }
      captureException(new Error(LIMIT_ERROR_MESSAGE))
      return results
    },
    retry: false,
  })
}

/** Creates the query for all phone numbers of a PBX, sorted by name. */
export function allPhoneNumbersQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...PHONE_NUMBER_LISTS_KEY_PREFIX, 'ofPbx', pbxId],
    queryFn: ({ signal }) =>
      fetchAllListPages(async offset => {
        const query = { pbx_id: pbxId, ordering: 'name', limit: MAX_PHONE_NUMBER_PAGE_SIZE, offset }
        return unwrapResponse(await getApiFamilies().phoneNumbers.list(query, { signal }))
      }),
  })
}

/** Returns the phone numbers of the current PBX that match a search, as an infinite query. */
export function usePhoneNumbersSearch({
  search,
  options,
}: {
  search?: string
  options?: QueryOptionOverrides
} = {}) {
  const { pbxId, fetchPage } = usePhoneNumberPages()
  return useInfiniteQuery({
    ...createInfiniteListQuery({
      queryKey: [...PHONE_NUMBER_LISTS_KEY_PREFIX, pbxId, search],
      fetchPage: (offset, signal) => fetchPage(offset, { signal, ...(search && { search }) }),
    }),
    ...options,
  })
}

/** Returns a phone number, even if it is deleted or belongs to another PBX. */
export function usePhoneNumber({ phoneNumberId }: { phoneNumberId: number }) {
  const { phoneNumbers } = useApi()
  return useQuery({
    queryKey: getPhoneNumberQueryKey(phoneNumberId),
    queryFn: async ({ signal }) =>
      unwrapResponse(await phoneNumbers.getPhoneNumber(phoneNumberId, {}, { signal })),
    enabled: phoneNumberId !== 0,
  })
}

/** Returns the query key of a phone number. The key of its diagnostics begins with it. */
export function getPhoneNumberQueryKey(phoneNumberId: number): unknown[] {
  return [...PHONE_NUMBER_DETAILS_KEY_PREFIX, phoneNumberId]
}
