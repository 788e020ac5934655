/*
 * Lists the recently dialed contacts of the current PBX, with buttons to call them or transfer a
 * call to them. The list on screen is a copy of the latest one, and it is held back while the
 * mouse is over it. Each row is a component of its own that derives its texts from the contact's
 * default number.
 */
import { Phone } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { formatPhoneNumber, isEmergencyNumber } from '@/core/formats/phone-numbers'
import { capitalizeText } from '@/core/formats/text'
import { useUserSession } from '@/core/session/use-user-session'
import type { RecentlyDialedContact } from '@/telephony/recent-calls/recently-dialed-calls'
import { useRecentlyDialedContacts } from '@/telephony/recent-calls/use-recently-dialed-contacts'
import { ExtensionBadge, ExtensionBadgeVariant } from '@/ui/badge/extension-badge'
import { ScrollingList } from '@/ui/list/scrolling-list'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { useStartCall } from '../out-of-call/use-start-call'
import { QuickDialCallButtons } from './call-actions'
import styles from './quick-dial.module.css'
import { QuickDialRow } from './quick-dial-row'

/** Shows the contacts that the user called last on this PBX. */
export function RecentlyDialedList() {
  const { t } = useTranslation()
  const latestContacts = useRecentlyDialedContacts(useUserSession(session => session.pbxId))
  // A call moves its contact to the top. The rows must stay in place while the mouse is on them: after a busy tone, a
  // second click would call someone else.
  const [contacts, setContacts] = useState(latestContacts)
  const [isHovered, setIsHovered] = useState(false)
  // Setting state while rendering makes React render again at once, before the outdated rows reach
  // the screen. The comparison is by identity, so the hook must return the same array until the
  // contacts change, or this would never settle.
  if (!isHovered && contacts !== latestContacts) setContacts(latestContacts)
  if (contacts.length === 0) {
    return (
      <EmptyState
        icon={<Phone strokeWidth={1} aria-hidden />}
        title={t('quickDialListItem.empty.recentlyDialedPrimary')}
        description={t('quickDialListItem.empty.recentlyDialedSecondary')}
      />
    )
  }
  return (
    <ScrollingList
      className={styles.list}
      // Unlike the pointer events, these keep the order after a tap on a touchscreen too.
      onMouseEnter={() => setIsHovered(true)}
      onMouseLeave={() => setIsHovered(false)}
      itemData={contacts}
      getItemKey={({ id, defaultNumber }) => `${id} ${defaultNumber.number}`}
      onBuildItemContent={buildRow}
      itemSpacing="0.25rem"
      showLoaderFooter={false}
    />
  )
}

/**
 * Stands outside the component so that the list gets the same function in every render. It returns
 * an element instead of building the row itself, because hooks such as `useStartCall` need a
 * component.
 */
function buildRow(_index: number, contact: RecentlyDialedContact) {
  return <RecentRow contact={contact} />
}

function RecentRow({ contact }: { contact: RecentlyDialedContact }) {
  const startCall = useStartCall()
  const { defaultNumber: contactNumber } = contact
  const { number, label, isExtension } = contactNumber
  // For display alone: '2025550147' becomes '(202) 555-0147', while the transfer, the emergency
  // check and the call use the number as stored.
  const shownNumber = formatPhoneNumber(number)
  // Without a name the formatted number becomes the name, and the detail line is left out so that
  // the number doesn't appear twice.
  const name = contact.name || shownNumber
  return (
    <QuickDialRow
      name={name}
      badge={
        isExtension && (
          <ExtensionBadge size="sm" variant={ExtensionBadgeVariant.LightGray} extension={number} />
        )
      }
      detail={!isExtension && contact.name && `${capitalizeText(label)}: ${shownNumber}`}
    >
      <QuickDialCallButtons
        name={name}
        transferTarget={number}
        isEmergency={isEmergencyNumber(number)}
        onCall={() => {
          // Counts the click, whether or not a call comes of it.
          telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.RecentlyDialedStartCallClicked)
          // Hands over the contact with its number, so that the call isn't reduced to bare digits.
          startCall({ contact, contactNumber })
        }}
      />
    </QuickDialRow>
  )
}
