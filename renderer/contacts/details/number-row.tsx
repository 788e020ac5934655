/*
 * Shows one number of a contact with buttons to call, message, fax, copy and, if it is blocked,
 * unblock it. The buttons are chosen from the number's available actions, and each handler records
 * an event before it acts. Dialogs receive the number as stored, while the texts, labels and
 * clipboard use the displayed form. After unblocking, an effect keeps the keyboard focus inside
 * the row.
 */
import { Copy, MessageSquare, Phone, Printer } from 'lucide-react'
import { useLayoutEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { ContactsAnalyticsEvent } from '@/core/analytics/contacts-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { capitalizeText } from '@/core/formats/text'
import { useBlockNumberToggle } from '@/people/blocked-numbers/blocked-numbers'
import { useCopyNumber } from '@/people/contact-cell/copy-number'
import type { ContactDetails, ContactNumber } from '@/people/contacts/contact-details'
import { QuickActionButton } from '@/people/quick-actions/quick-action-button'
import { ExtensionBadge } from '@/ui/badge/extension-badge'
import { useShowTexting } from '@/ui/branding/use-partner-branding'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { setModalState } from '@/ui/dialog/modal-state'
import { HighlightedText } from '@/ui/text/highlighted-text'
import styles from './number-row.module.css'

interface NumberRowProps {
  contact: ContactDetails
  contactNumber: ContactNumber
  search: string
}

/** Characters of formatted numbers that the search ignores. */
const NUMBER_SEPARATORS = ['-', ' ', '(', ')']

const track = (event: ContactsAnalyticsEvent) => telemetry.track(AnalyticsNamespace.CONTACTS, event)

/** A row with one number of a contact and its actions. */
export function ContactNumberRow({ contact, contactNumber, search }: NumberRowProps) {
  const { t } = useTranslation()
  const hasTexting = useShowTexting()
  const copyNumber = useCopyNumber()
  const { number, label, isPrimary, isExtension, availableActions } = contactNumber
  // Passes null for an extension, so its digits are never handed over as a phone number to block.
  const { isNumberBlocked, isUnblocking, unblockNumber } = useBlockNumberToggle(isExtension ? null : number)
  const actionsRow = useRef<HTMLDivElement>(null)
  // Remembers whether the number was blocked when the effect last ran. A ref is enough, as
  // changing it needn't render the row again.
  const hadUnblock = useRef(false)
  // Runs after the button has left the DOM but before the browser paints. A removed element that
  // had the focus leaves it on the body, so that check avoids taking the focus from somewhere the
  // user has moved to. `hadUnblock` keeps a number that was never blocked from grabbing the focus
  // when the row mounts.
  useLayoutEffect(() => {
    // The "Unblock" button disappears after unblocking, so the focus moves to the first button of the row.
    if (hadUnblock.current && !isNumberBlocked && document.activeElement === document.body) {
      // Finds the first available action, or the copy button if there is none, as that one is
      // always rendered.
      actionsRow.current?.querySelector('button')?.focus()
    }
    // Must follow the check, which needs the previous value. For a blocked number the first run
    // stores true; after unblocking, the next run sees true, moves the focus and stores false.
    hadUnblock.current = isNumberBlocked
  }, [isNumberBlocked])
  // Extensions are shown as they are, without phone number formatting.
  const displayedNumber = isExtension ? number : formatPhoneNumber(number)
  // Has an entry for each possible action, but only those in `availableActions` become buttons,
  // and "message" also needs texting to be enabled.
  const actions = {
    call: {
      icon: Phone,
      tooltipText: t('contactItems.actionButton.callNumber'),
      ariaLabel: t('contactItems.actionButton.callNumberLabel', { number: displayedNumber }),
      // Passes on this row's number together with the contact, so the call isn't tied to the
      // contact's default number.
      onClick: () => {
        track(ContactsAnalyticsEvent.ContactDetailActionClicked_Call)
        setModalState('callModal', { open: true, callee: { contactNumber, contact } })
      },
    },
    message: {
      icon: MessageSquare,
      tooltipText: t('contactItems.actionButton.messageNumber'),
      ariaLabel: t('contactItems.actionButton.messageNumberLabel', { number: displayedNumber }),
      onClick: () => {
        track(ContactsAnalyticsEvent.ContactDetailActionClicked_Message)
        setModalState('messagingModal', { open: true, number })
      },
    },
    fax: {
      icon: Printer,
      tooltipText: t('contactItems.actionButton.sendFax'),
      ariaLabel: t('contactItems.actionButton.sendFaxLabel', { number: displayedNumber }),
      onClick: () => {
        track(ContactsAnalyticsEvent.ContactDetailActionClicked_Fax)
        setModalState('faxModal', { open: true, number })
      },
    },
  }
  return (
    <>
      {isExtension ? (
        <ExtensionBadge extension={number} searchTerm={search} />
      ) : (
        <div className={styles.number}>
          <span className={styles.label}>
            {capitalizeText(label)}
            {isPrimary && <span className={styles.primary}>{t('contactItems.primary')}</span>}
          </span>
          <HighlightedText query={search} permutationFilters={NUMBER_SEPARATORS}>
            {displayedNumber}
          </HighlightedText>
        </div>
      )}
      <div ref={actionsRow} className={styles.actions}>
        {isNumberBlocked && (
          <QuickActionButton
            action="unblockNumber"
            size="sm"
            ariaLabel={t('contactItems.actionButton.unblockNumberLabel', { number: displayedNumber })}
            disabled={isUnblocking}
            onClick={unblockNumber}
          />
        )}
        {availableActions
          .filter(action => action !== 'message' || hasTexting)
          .map(action => {
            // Separates the icon because the button expects it as `actionIcon`; the remaining
            // props already have the right names.
            const { icon, ...button } = actions[action]
            return (
              <IconButton
                key={action}
                size="sm"
                variant={IconButtonVariant.Default_200}
                actionIcon={icon}
                {...button}
              />
            )
          })}
        <IconButton
          size="sm"
          variant={IconButtonVariant.Default_200}
          actionIcon={Copy}
          tooltipText={t('contactItems.actionButton.copyNumber')}
          ariaLabel={t('contactItems.actionButton.copyNumberLabel', { number: displayedNumber })}
          onClick={() => {
            // Counts the click, whether or not the copying succeeds.
            track(ContactsAnalyticsEvent.ContactDetailActionClicked_Copy)
            // Copies the number as displayed, so a phone number keeps its formatting.
            void copyNumber(displayedNumber)
          }}
        />
      </div>
    </>
  )
}
