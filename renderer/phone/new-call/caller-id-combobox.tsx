/*
 * Renders the field in which the user picks the number to call from. Typed text reaches `search`
 * after a debounce, `search` drives the query, and the loaded numbers become rows. A picked row is
 * looked up again by its key, tracked and stored through `useLastOutboundPhoneNumber`, the hook
 * that the new call form also reads when it starts a web phone call. Clearing the field stores
 * null.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { useDebouncedCallback } from '@/core/page/debounce'
import { usePhoneNumbersSearch } from '@/core/records/phone-numbers'
import type { PhoneNumber } from '@/core/service/phone-numbers'
import { useLastOutboundPhoneNumber } from '@/telephony/caller-id/use-last-outbound-phone-number'
import { Field } from '@/ui/fields/field'
import { getInfiniteListProps } from '@/ui/list/infinite-list-props'
import { Combobox } from '@/ui/select/combobox'

const SEARCH_DELAY_MS = 300

const formatCallerId = ({ name, number }: Pick<PhoneNumber, 'name' | 'number'>) =>
  `${name}: ${formatPhoneNumber(number)}`

/** Selects the caller ID from the phone numbers of the PBX. */
export function CallerIdCombobox() {
  const { t } = useTranslation()
  const [callerId, selectCallerId] = useLastOutboundPhoneNumber()
  // This is the text the query runs for. It lags behind the input by the debounce, so the
  // callbacks below compare it with the text they are given.
  const [search, setSearch] = useState('')
  const updateSearch = useDebouncedCallback(setSearch, SEARCH_DELAY_MS)
  const query = usePhoneNumbersSearch({ search })
  const numbers = query.data
  return (
    <Field.Root>
      <Field.Label>{t('newCallModal.from')}</Field.Label>
      <Combobox
        selectedText={callerId ? formatCallerId(callerId) : ''}
        placeholder={t('outboundPhoneSearch.placeholder')}
        emptyMessage={searchText => {
          if (query.isLoadingError) return t('common.genericError')
          // With "an" searched and "ann" already typed, this stays blank instead of claiming that
          // there are no results. It is also blank until the first data arrives.
          return numbers && searchText === search ? t('dropdownSelect.noResultsFound') : ''
        }}
        // Results of an older search text are left out, so that a quick Enter can't select them.
        findRows={searchText =>
          (searchText === search ? (numbers ?? []) : []).map(phoneNumber => ({
            key: String(phoneNumber.id),
            content: formatCallerId(phoneNumber),
            isSelected: phoneNumber.id === callerId?.id,
          }))
        }
        onSearch={updateSearch}
        onEndReached={getInfiniteListProps(query).onEndReached}
        onSelect={key => {
          // Row keys are the ids turned into strings, so the ids are converted in the same way
          // here. A key that is no longer among the loaded numbers changes nothing.
          const selected = numbers?.find(({ id }) => String(id) === key)
          if (!selected) return
          telemetry.track(
            AnalyticsNamespace.WEB_PHONE,
            WebPhoneAnalyticsEvent.OutboundSearchInputExtensionClicked,
          )
          selectCallerId(selected)
        }}
        onClear={() => selectCallerId(null)}
        inputProps={{ onChange: event => event.currentTarget.value === '' && selectCallerId(null) }}
      />
    </Field.Root>
  )
}
