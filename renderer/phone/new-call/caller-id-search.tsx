/*
 * Lets the user search the phone numbers and keep one as the caller ID. Two states run side by
 * side: the text in the input, which the combobox passes to its callbacks, and `search`, which
 * follows after a pause and decides what is loaded. Rows appear only while both agree. Choosing a
 * row records an analytics event and stores the whole phone number, while emptying the input
 * stores null.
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

const PAUSE_MS = 300

/**
 * Used for the selected text as well as for the rows, so a choice reads the same in the input as
 * in the list.
 */
const describe = ({ name, number }: Pick<PhoneNumber, 'name' | 'number'>) =>
  `${name}: ${formatPhoneNumber(number)}`

/** Selects the caller ID from the phone numbers of the PBX. */
export function CallerIdSearch() {
  const { t } = useTranslation()
  const [callerId, choose] = useLastOutboundPhoneNumber()
  const [search, setSearch] = useState('')
  // Delays the query until typing pauses, so that a quickly typed word doesn't start a search per
  // letter.
  const searchSoon = useDebouncedCallback(setSearch, PAUSE_MS)
  const found = usePhoneNumbersSearch({ search })
  const numbers = found.data
  return (
    <Field.Root>
      <Field.Label>{t('newCallModal.from')}</Field.Label>
      <Combobox
        selectedText={callerId ? describe(callerId) : ''}
        placeholder={t('outboundPhoneSearch.placeholder')}
        emptyMessage={wanted => {
          // The loading error comes first, because without data the next line would yield an empty
          // message and the failure would stay unseen.
          if (found.isLoadingError) return t('common.genericError')
          return numbers && wanted === search ? t('dropdownSelect.noResultsFound') : ''
        }}
        // Results of an older search text are left out, so that a quick Enter can't select them.
        findRows={wanted =>
          (wanted === search ? (numbers ?? []) : []).map(phoneNumber => ({
            key: String(phoneNumber.id),
            content: describe(phoneNumber),
            isSelected: phoneNumber.id === callerId?.id,
          }))
        }
        onSearch={searchSoon}
        onEndReached={getInfiniteListProps(found).onEndReached}
        onSelect={key => {
          // The combobox reports just the string key, but `choose` needs the record, which is
          // therefore searched among the loaded numbers.
          const chosen = numbers?.find(({ id }) => String(id) === key)
          if (!chosen) return
          telemetry.track(
            AnalyticsNamespace.WEB_PHONE,
            WebPhoneAnalyticsEvent.OutboundSearchInputExtensionClicked,
          )
          choose(chosen)
        }}
        onClear={() => choose(null)}
        inputProps={{ onChange: event => event.currentTarget.value === '' && choose(null) }}
      />
    </Field.Root>
  )
}
