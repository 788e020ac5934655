/*
 * Builds the action menu for one phone number from a fixed list of items, and hides those that
 * don't apply. Whether the number is an extension, whether texting is available and whether the
 * number is in the cached blocked list decide what remains. Calls, texts and faxes open a modal
 * through the shared modal state, while blocking and unblocking go to plain functions that need no
 * subscription here.
 */
import { EllipsisVertical } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useShowTexting } from '@/ui/branding/use-partner-branding'
import { IconButtonVariant } from '@/ui/button/icon-button'
import type { CallTarget } from '@/ui/dialog/call-target'
import { setModalState } from '@/ui/dialog/modal-state'
import { IconMenuButton } from '@/ui/menu/icon-menu-button'
import { findBlockedNumberEntry, isBlockableNumber } from '../blocked-numbers/blocked-number'
import {
  blockNumberWithConfirmation,
  unblockNumber,
  useBlockedNumbers,
} from '../blocked-numbers/blocked-numbers'
import { useCopyNumber } from './copy-number'

interface NumberMenuProps {
  number: string
  /** Whether the number is a colleague's extension. It can only be called and copied. */
  isExtension?: boolean
  /** The contact to call. Defaults to the number. */
  callee?: CallTarget
  /** Accessible name that distinguishes the menu from those of other rows. */
  ariaLabel: string
  /**
   * Passed on only if it is set, so the button never receives an explicit undefined.
   */
  onOpenChange?: (isOpen: boolean) => void
}

/** The menu of actions for a phone number in a list. */
export function PhoneNumberMenu({
  number,
  isExtension = false,
  callee = number,
  ariaLabel,
  onOpenChange,
}: NumberMenuProps) {
  const { t } = useTranslation()
  const hasTexting = useShowTexting()
  const { data: blocked } = useBlockedNumbers()
  const copyNumber = useCopyNumber()
  // Extensions skip the lookup, so they never get the item for unblocking. For other numbers, the
  // entry decides between the two items, and they are never both visible. While the list is
  // loading there is no entry, so a blocked number offers blocking until the data arrives.
  const entry = isExtension ? undefined : findBlockedNumberEntry(blocked, number)
  return (
    <IconMenuButton
      icon={EllipsisVertical}
      variant={IconButtonVariant.Default_100}
      size="xs"
      tooltipText={t('contactCell.menu.moreOptions')}
      ariaLabel={ariaLabel}
      menuOptions={{ minWidth: '13.75rem' }}
      {...(onOpenChange && { onMenuOpenChange: onOpenChange })}
      items={[
        {
          value: 'call',
          content: t('contactCell.menu.callNumber'),
          // Only calling uses `callee`, which can be a contact. The other actions need the number
          // itself.
          onSelect: () => setModalState('callModal', { open: true, callee }),
        },
        {
          value: 'text',
          hide: isExtension || !hasTexting,
          content: t('contactCell.menu.messageNumber'),
          onSelect: () => setModalState('messagingModal', { open: true, number }),
        },
        {
          value: 'fax',
          hide: isExtension,
          content: t('contactCell.menu.sendFax'),
          onSelect: () => setModalState('faxModal', { open: true, number }),
        },
        {
          value: 'copy',
          content: t('contactCell.menu.copyNumber'),
          onSelect: () => void copyNumber(number),
        },
        {
          value: 'unblock',
          hide: !entry,
          content: t('contactCell.menu.unblockNumber'),
          // The entry is passed instead of the number because unblocking needs its ID.
          onSelect: () => entry && unblockNumber(entry),
        },
        {
          value: 'block',
          hide: isExtension || entry !== undefined || !isBlockableNumber(number),
          content: t('contactCell.menu.blockNumber'),
          onSelect: () => blockNumberWithConfirmation(number),
        },
      ]}
    />
  )
}
