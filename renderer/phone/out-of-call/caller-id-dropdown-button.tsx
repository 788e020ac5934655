/*
 * Offers the phone numbers in a dropdown and stores the selected one as caller ID. The hook
 * supplies the setter and tells whether a choice is still open, while the stored number is read
 * from its atom for the label. Search text from the menu goes into `search`, which determines the
 * numbers loaded, and reaching the end of the list asks for more.
 */
import { useAtomValue } from 'jotai'
import { ChevronDown, ChevronUp } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { usePhoneNumbersSearch } from '@/core/records/phone-numbers'
import type { PhoneNumber } from '@/core/service/phone-numbers'
import {
  storedCallerIdAtom,
  useLastOutboundPhoneNumber,
} from '@/telephony/caller-id/use-last-outbound-phone-number'
import { getInfiniteListProps } from '@/ui/list/infinite-list-props'
import { MenuPlacement } from '@/ui/menu/popup'
import { SearchableDropdownButton } from '@/ui/select/searchable-dropdown-button'

/**
 * The id serves as the value, so `onSelect` gets an id back and has to find the record for it.
 */
const toItem = ({ id, name, number }: Pick<PhoneNumber, 'id' | 'name' | 'number'>) => ({
  value: id,
  content: `${name}: ${formatPhoneNumber(number)}`,
})

/** Selects the caller ID. The default is the first phone number of the PBX. */
export function CallerIdDropdownButton() {
  const { t } = useTranslation()
  const [, select, isUnselected] = useLastOutboundPhoneNumber()
  const stored = useAtomValue(storedCallerIdAtom)
  const [search, setSearch] = useState('')
  const [isOpen, setIsOpen] = useState(false)
  // Runs with each text that the menu reports, as this component adds no delay of its own.
  const query = usePhoneNumbersSearch({ search })
  // The fallback keeps the list usable before data arrives. The empty message checks `query.data`
  // itself, because an empty array here could mean either loading or no results.
  const numbers = query.data ?? []
  // The key changes between "true" and "false" with `isUnselected`. React then mounts a new
  // button, which starts from the current default item instead of keeping its old state.
  return (
    <SearchableDropdownButton
      key={String(isUnselected)}
      defaultItem={isUnselected || !stored ? undefined : toItem(stored)}
      items={numbers.map(toItem)}
      rightIcon={isOpen ? ChevronUp : ChevronDown}
      menuOptions={{ width: '25rem', placement: MenuPlacement.BottomCenter }}
      emptyMessage={
        query.isLoadingError ? t('common.genericError') : query.data ? t('dropdownSelect.noResultsFound') : ''
      }
      onMenuOpenChange={setIsOpen}
      onSearchChanged={setSearch}
      onScrollEndReached={getInfiniteListProps(query).onEndReached}
      onSelect={id => {
        const selected = numbers.find(phoneNumber => phoneNumber.id === id)
        // Nothing is tracked or stored if the id isn't among the loaded numbers.
        if (!selected) return
        telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.OutboundNumberSelection, {
          scope: 'out_of_call_phone',
        })
        select(selected)
      }}
    >
      {t('outboundPhoneSearch.placeholder')}
    </SearchableDropdownButton>
  )
}
