// The phone numbers of the current PBX, as many screens list them.
import { useInfiniteQuery, useQuery } from '@tanstack/react-query'
import type { QueryChoices } from '@/core/cache/query-client'
import { takeAnswer } from '@/core/http/take-answer'
import { captureException } from '@/core/logging/crash-reports'
import { nextPageOffset, type Page, previousPageOffset } from '@/core/service/paging'
import type { PhoneNumber } from '@/core/service/phone-numbers'
import { useApi } from './use-api'
import { useUserSession } from './use-user-state'

const PHONE_NUMBER_PAGE_SIZE = 50
/** More than any PBX has: only a list that never ends gets there. */
const LAST_OFFSET = 50_000
const MOST_AT_ONCE = 1500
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
    return takeAnswer(await phoneNumbers.listLegacy({ pbx_id: pbxId, limit, offset, search }, { signal }))
  }
  return { pbxId, fetchPage }
}

/** As many as one request gives. */
export function useAllPhoneNumbersSingle() {
  const { pbxId, fetchPage } = usePhoneNumberPages()
  const query = useQuery({
    queryKey: ['allPhoneNumbersSingle', pbxId],
    queryFn: async ({ signal }) => (await fetchPage(0, { signal, limit: MOST_AT_ONCE })).results,
    retry: false,
  })
  return { ...query, results: query.data ?? [] }
}

/** All of them, however many requests that takes. */
export function useGetAllPhoneNumbers() {
  const { pbxId, fetchPage } = usePhoneNumberPages()
  const query = useQuery({
    queryKey: ['allPhoneNumbers', pbxId],
    queryFn: async ({ signal }) => {
      const results: PhoneNumber[] = []
      for (let offset = 0; offset <= LAST_OFFSET; offset += PHONE_NUMBER_PAGE_SIZE) {
        const page = await fetchPage(offset, { signal })
        results.push(...page.results)
        if (!page.next) return results
      }
      captureException(new Error(`The list of phone numbers goes on after ${LAST_OFFSET} of them.`))
      return results
    },
    retry: false,
  })
  return { ...query, results: query.data ?? [] }
}

/** Page after page; `results` holds those of all loaded pages. */
export function usePhoneNumbersSearch({ search, options }: { search?: string; options?: QueryChoices } = {}) {
  const { pbxId, fetchPage } = usePhoneNumberPages()
  const query = useInfiniteQuery({
    retry: false,
    ...options,
    queryKey: ['phoneNumbers', pbxId, search],
    queryFn: ({ pageParam, signal }) => fetchPage(pageParam, { signal, ...(search && { search }) }),
    initialPageParam: 0,
    getNextPageParam: page => nextPageOffset(page),
    getPreviousPageParam: page => previousPageOffset(page),
  })
  return { ...query, results: query.data?.pages.flatMap(page => page.results) ?? [] }
}

/** Also one that has been deleted, or belongs to another PBX. */
export function usePhoneNumber({ phoneNumberId }: { phoneNumberId: number }) {
  const { phoneNumbers } = useApi()
  return useQuery({
    queryKey: ['phoneNumber', phoneNumberId],
    queryFn: async ({ signal }) =>
      takeAnswer(await phoneNumbers.getPhoneNumber(phoneNumberId, {}, { signal })),
    enabled: phoneNumberId !== 0,
  })
}
