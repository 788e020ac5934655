/*
 * Connects a searchable dropdown with the stored caller ID. The text typed in the menu selects
 * which numbers are loaded, each number becomes an item with its id as value, and a chosen id is
 * turned back into the full record before it is tracked and stored. Opening and closing the menu
 * affects only the arrow.
 */
import { useAtomValue } from 'jotai'
import { ChevronDown, ChevronUp } from 'lucide-react'
import { useState } from 'react'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import type { PhoneNumber } from '@/core/service/phone-numbers'
import { usePhoneNumbersSearch } from '@/core/session/phone-numbers'
import {
  storedCallerIdAtom,
  useLastOutboundPhoneNumber,
} from '@/telephony/caller-id/use-last-outbound-phone-number'
import { MenuPlacement } from '@/ui/menu/popup'
import { SearchableDropdownButton } from '@/ui/select/searchable-dropdown-button'

const toItem = ({ id, name, number }: Pick<PhoneNumber, 'id' | 'name' | 'number'>) => ({
  value: id,
  content: `${name}: ${formatPhoneNumber(number)}`,
})

/** Chooses the number that the called side sees. Where nobody has chosen yet, it is the first of the PBX. */
export function CallerIdSelector() {
  const [, choose, isUnchosen] = useLastOutboundPhoneNumber()
  // Read separately, since the label needs the stored number itself and the first entry of the
  // hook's result is ignored above.
  const stored = useAtomValue(storedCallerIdAtom)
  const [search, setSearch] = useState('')
  const [isOpen, setIsOpen] = useState(false)
  const { results, fetchNextPage } = usePhoneNumbersSearch({ search })
  // A change of `isUnchosen` changes the key and so replaces the button, including its inner
  // state. The default item is left out while nothing is chosen or stored.
  return (
    <SearchableDropdownButton
      key={String(isUnchosen)}
      defaultItem={isUnchosen || !stored ? undefined : toItem(stored)}
      items={results.map(toItem)}
      rightIcon={isOpen ? ChevronUp : ChevronDown}
      menuOptions={{ width: '25rem', placement: MenuPlacement.BottomCenter }}
      onMenuOpenChange={setIsOpen}
      onSearchChanged={setSearch}
      onScrollEndReached={fetchNextPage}
      onSelect={id => {
        // Searches the current results only, so an id that a newer search has dropped is ignored.
        const chosen = results.find(phoneNumber => phoneNumber.id === id)
        if (!chosen) return
        telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.OutboundNumberSelection, {
          scope: 'out_of_call_phone',
        })
        choose(chosen)
      }}
    />
  )
}
