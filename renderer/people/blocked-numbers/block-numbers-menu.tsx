/*
 * Offers one menu item for each number that is long enough to be blocked, and picks the action by
 * looking the number up in the cached list of blocked numbers. A number with an entry is unblocked
 * at once through that entry, while a number without one goes through the confirmation dialog
 * first.
 */
import { Ban } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { IconButtonVariant } from '@/ui/button/icon-button'
import { IconMenuButton } from '@/ui/menu/icon-menu-button'
import { MenuListItem } from '@/ui/menu/menu-list-item'
import { MenuPlacement } from '@/ui/menu/popup'
import { findBlockedNumberEntry, normalizeBlockedNumber } from './blocked-number'
import { blockNumberWithConfirmation, unblockNumber, useBlockedNumbers } from './blocked-numbers'

/**
 * Counted after normalization and without the plus sign, so +12025550147 counts as eleven digits.
 * This limit is stricter than the five digits of `isBlockableNumber`.
 */
const MIN_DIGITS = 10

interface BlockNumbersMenuProps {
  numbers: readonly { number: string; label?: string | undefined }[]
}

/** A menu that blocks or unblocks each number of a contact. Hidden if none of them can be blocked. */
export function BlockNumbersMenu({ numbers }: BlockNumbersMenuProps) {
  const { t } = useTranslation()
  const { data: blocked } = useBlockedNumbers()
  const blockableNumbers = numbers.filter(
    ({ number }) => normalizeBlockedNumber(number).replace(/\D/g, '').length >= MIN_DIGITS,
  )
  // This return has to stay below the hooks, which React must call in the same order in each
  // render.
  if (blockableNumbers.length === 0) return null
  return (
    <IconMenuButton
      icon={Ban}
      variant={IconButtonVariant.Default_200}
      tooltipText={t('blockedNumber.blockNumbers')}
      menuOptions={{ width: '16rem', placement: MenuPlacement.BottomRight }}
      items={blockableNumbers.map(({ number, label }) => {
        // Undefined also while the list is loading, so a blocked number reads "Block" until the
        // data arrives.
        const entry = findBlockedNumberEntry(blocked, number)
        return {
          value: number,
          content: (
            <MenuListItem
              primaryText={`${entry ? 'Unblock' : 'Block'} ${formatPhoneNumber(number)}`}
              secondaryText={label}
            />
          ),
          onSelect: () => (entry ? unblockNumber(entry) : blockNumberWithConfirmation(number)),
        }
      })}
    />
  )
}
