import { queryOptions, useInfiniteQuery, useQuery } from '@tanstack/react-query'
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { createInfiniteListQuery } from '@/core/cache/paged-list'
import { queryClient } from '@/core/cache/query-client'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { PhoneNumberRecord } from '@/core/service/phone-numbers'
import { getApiFamilies } from '@/core/session/use-api'
import { FormField } from '@/ui/fields/form-field'
import { PHONE_NUMBERS_REQUEST_TIMEOUT_MS, phoneNumberRecordByNumberQuery } from '../pbx-settings-queries'
import { InfiniteScrollDropdown } from './infinite-scroll-dropdown'
import { sortPhoneNumbersForPurpose } from './sort-numbers'
import { useDropdownSearchText } from './use-dropdown-search-text'

const FIRST_PAGE_SIZE = 50
const FIRST_SEARCH_PAGE_SIZE = 10
const LATER_PAGE_SIZE = 15
const COUNT_STALE_TIME_MS = 30 * 60_000

function numberPagesQuery(pbxId: number, search: string) {
  return createInfiniteListQuery<PhoneNumberRecord>({
    queryKey: ['phoneNumbers', 'infiniteSelect', pbxId, search],
    fetchPage: async (offset, signal) => {
      const firstPage = search ? FIRST_SEARCH_PAGE_SIZE : FIRST_PAGE_SIZE
      const limit = offset === 0 ? firstPage : LATER_PAGE_SIZE
      const query = { pbx_id: pbxId, limit, offset, search: search || undefined }
      const options = { signal, timeout: PHONE_NUMBERS_REQUEST_TIMEOUT_MS }
      return unwrapResponse(await getApiFamilies().phoneNumbers.list(query, options))
    },
  })
}

function numberCountQuery(pbxId: number) {
  return queryOptions({
    queryKey: ['phoneNumbers', 'totalCount', pbxId],
    queryFn: async ({ signal }) => {
      const options = { signal, timeout: PHONE_NUMBERS_REQUEST_TIMEOUT_MS }
      return unwrapResponse(await getApiFamilies().phoneNumbers.list({ pbx_id: pbxId, limit: 1 }, options))
        .count
    },
    staleTime: COUNT_STALE_TIME_MS,
  })
}

interface DefaultPhoneNumberFieldProps {
  pbxId: number
  label: string
  /** Numbers intended for this use are listed first. */
  use: 'callerId' | 'fax'
  value: string | null
  error: string | undefined
  onChange: (number: string) => void
}

/** Selects one of the PBX's numbers. They are loaded when the list opens, because there may be thousands. */
export function DefaultPhoneNumberField({
  pbxId,
  label,
  use,
  value,
  error,
  onChange,
}: DefaultPhoneNumberFieldProps) {
  const { t } = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  const { search, changeSearch, clearSearch } = useDropdownSearchText()
  const numbers = useInfiniteQuery({ ...numberPagesQuery(pbxId, search), enabled: isOpen })
  const count = useQuery(numberCountQuery(pbxId))
  const storedNumber = useQuery({
    ...phoneNumberRecordByNumberQuery(pbxId, value ?? ''),
    enabled: value !== null,
  })
  const sorted = useMemo(
    () => numbers.data && sortPhoneNumbersForPurpose(use, numbers.data),
    [numbers.data, use],
  )
  const selectedNumber = numbers.data?.find(({ number }) => number === value) ?? storedNumber.data
  return (
    <FormField label={label} error={error} required>
      <InfiniteScrollDropdown
        options={sorted?.map(entry => ({ value: entry.number, label: formatLabel(entry) }))}
        selected={
          value === null
            ? undefined
            : { value, label: selectedNumber ? formatLabel({ ...selectedNumber, number: value }) : value }
        }
        hasFailed={numbers.isError}
        onSelect={number => {
          const record = numbers.data?.find(entry => entry.number === number)
          // Cached, because the results of the next search may not contain the number.
          if (record) queryClient.setQueryData(phoneNumberRecordByNumberQuery(pbxId, number).queryKey, record)
          onChange(number)
        }}
        onEndReached={() => numbers.hasNextPage && !numbers.isFetching && numbers.fetchNextPage()}
        onOpenChange={next => {
          setIsOpen(next)
          if (!next) clearSearch()
        }}
        search={
          (count.data ?? 0) > FIRST_PAGE_SIZE
            ? { placeholder: t('pbxSettings.phoneSelect.searchPlaceholder'), onChange: changeSearch }
            : undefined
        }
        placeholder={t('pbxSettings.placeholders.selectFromList')}
        texts={{
          loading: t('pbxSettings.phoneSelect.empty.loading'),
          empty: t(`pbxSettings.phoneSelect.empty.${search ? 'noResults' : 'noData'}`),
        }}
      />
    </FormField>
  )
}

function formatLabel({ name, number }: { name: string; number: string }): string {
  return name ? `${name} - ${number}` : number
}
