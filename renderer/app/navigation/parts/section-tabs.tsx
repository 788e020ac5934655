// The navigation items of the main sections, with their numbers of unread items.
import {
  ContactRound,
  Headset,
  MessageSquareText,
  Phone,
  PhoneMissed,
  Printer,
  Voicemail,
} from 'lucide-react'
import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useUserSession } from '@/core/session/use-user-session'
import { invalidateUnreadFaxCounts } from '@/inbox/faxes/fax-queries'
import { useUnreadFaxCount } from '@/inbox/faxes/unread-fax-count'
import { useUnreadThreadCount } from '@/inbox/texts/message-groups'
import { useHandleReceivedTexts } from '@/inbox/texts/use-handle-received-texts'
import { useLoadUnsentTexts } from '@/inbox/texts/use-load-unsent-texts'
import { refetchVoicemailBoxes, useUnreadVoicemailCount } from '@/inbox/voicemails/voicemail-boxes'
import { NavigationItem, type NavigationItemProps } from './navigation-item'

/**
 * What the navigation passes in for a tab; title, icon and count are set by the tab itself.
 */
type TabProps = Pick<NavigationItemProps, 'id' | 'isSelected' | 'isCollapsed' | 'onClick'>

/** Refetches a number of unread items when the user opens or leaves the section, or switches the PBX. */
function useUnreadCountRefetch(isSelected: boolean, refetch: (pbxId: number | undefined) => void): void {
  const pbxId = useUserSession(session => session.pbxId)
  // Starts with the values of the first render, so the effect finds no difference on its first run
  // and mounting alone refetches nothing.
  const previous = useRef({ isSelected, pbxId })
  useEffect(() => {
    // A change of isSelected counts in both directions, so opening and leaving each refetch once.
    // If only the identity of refetch changes, the effect runs again but fetches nothing.
    if (previous.current.isSelected !== isSelected || previous.current.pbxId !== pbxId) refetch(pbxId)
    // Has to come after the comparison: stored earlier, the values would be equal each time and
    // nothing would be refetched.
    previous.current = { isSelected, pbxId }
  }, [isSelected, pbxId, refetch])
}

export function CallsTab(tab: TabProps) {
  const { t } = useTranslation()
  return <NavigationItem {...tab} title={t('nav.calls')} icon={Phone} />
}

export function MissedCallsTab(tab: TabProps) {
  const { t } = useTranslation()
  return <NavigationItem {...tab} title={t('nav.missedCalls')} icon={PhoneMissed} />
}

export function VoicemailTab(tab: TabProps) {
  const { t } = useTranslation()
  const count = useUnreadVoicemailCount()
  // An imported function keeps its identity between renders, so the effect doesn't run again
  // because of it.
  useUnreadCountRefetch(tab.isSelected, refetchVoicemailBoxes)
  return <NavigationItem {...tab} title={t('nav.voicemail')} icon={Voicemail} notificationCount={count} />
}

export function MessagingTab(tab: TabProps) {
  const { t } = useTranslation()
  const count = useUnreadThreadCount()
  // This hook and the next one run as long as the tab is mounted, selected or not, so their work
  // doesn't depend on the messaging section being open.
  useHandleReceivedTexts()
  useLoadUnsentTexts()
  return <NavigationItem {...tab} title={t('nav.text')} icon={MessageSquareText} notificationCount={count} />
}

export function FaxTab(tab: TabProps) {
  const { t } = useTranslation()
  const count = useUnreadFaxCount()
  useUnreadCountRefetch(tab.isSelected, invalidateUnreadFaxCounts)
  return <NavigationItem {...tab} title={t('nav.fax')} icon={Printer} notificationCount={count} />
}

export function ContactsTab(tab: TabProps) {
  const { t } = useTranslation()
  return <NavigationItem {...tab} title={t('nav.contacts')} icon={ContactRound} />
}

export function WebPhoneTab(tab: TabProps) {
  const { t } = useTranslation()
  return <NavigationItem {...tab} title={t('nav.webPhone')} icon={Headset} isPinned />
}
