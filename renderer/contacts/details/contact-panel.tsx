/*
 * Loads a contact and shows its header, with actions, above its information. The contact and the
 * list of sources are separate queries, which `getContactDetails` merges into the details that the
 * components below use. The header's actions work on the contact's default number, while blocking
 * covers all its numbers.
 */
import { useQuery } from '@tanstack/react-query'
import { ContactRound } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { ContactsAnalyticsEvent } from '@/core/analytics/contacts-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { AppRoute } from '@/core/page/app-route'
import { ApiEnvironment, getApiEnvironment } from '@/core/platform/environment'
import { BlockNumbersMenu } from '@/people/blocked-numbers/block-numbers-menu'
import { type ContactDetails, getContactDetails } from '@/people/contacts/contact-details'
import { contactQuery, contactSourcesQuery } from '@/people/contacts/contact-queries'
import { QuickActionButton } from '@/people/quick-actions/quick-action-button'
import { useShowTexting } from '@/ui/branding/use-partner-branding'
import { CopyLinkButton } from '@/ui/copy/copy-link-button'
import { setModalState } from '@/ui/dialog/modal-state'
import { DetailHeader } from '@/ui/list/detail-header'
import { DetailTitle } from '@/ui/list/detail-title'
import { NoSelection } from '@/ui/list/no-selection'
import { QueryContent } from '@/ui/placeholder/query-content'
import { ContactInformation } from './contact-information'
import styles from './contact-panel.module.css'
import { ExampleRecentActivitySection } from './recent-activity'

interface ContactPanelProps {
  pbxId: number
  contactId: number
  /** The search text, which is highlighted in the numbers. */
  search: string
}

export function ContactPanel({ pbxId, contactId, search }: ContactPanelProps) {
  const { t } = useTranslation()
  const contact = useQuery(contactQuery(pbxId, contactId))
  // Doesn't hold up the panel: until the sources arrive, the details are built with undefined and
  // then built again.
  const { data: sources } = useQuery(contactSourcesQuery(pbxId))
  return (
    <QueryContent
      query={contact}
      notFound={<NoSelection icon={ContactRound} message={t('contactsPage.emptyDetailMessage')} />}
    >
      {loadedContact => <OpenContact details={getContactDetails(loadedContact, sources)} search={search} />}
    </QueryContent>
  )
}

function OpenContact({ details, search }: { details: ContactDetails; search: string }) {
  const { name, age, gender, numbers } = details
  // The line below the name needs both age and gender. Age is compared with undefined, so that an
  // age of 0 is still shown. The recent activity appears only in the local environment.
  return (
    <>
      <DetailHeader actions={<HeaderActions details={details} />}>
        <DetailTitle title={name}>{age !== undefined && gender && `Age: ${age}, ${gender}`}</DetailTitle>
      </DetailHeader>
      <div className={styles.panels}>
        <ContactInformation details={details} search={search} />
        {getApiEnvironment() === ApiEnvironment.LOCAL && <ExampleRecentActivitySection numbers={numbers} />}
      </div>
    </>
  )
}

const track = (event: ContactsAnalyticsEvent) => telemetry.track(AnalyticsNamespace.CONTACTS, event)

function HeaderActions({ details }: { details: ContactDetails }) {
  const hasTexting = useShowTexting()
  const { numbers, defaultNumber } = details
  const number = defaultNumber?.number ?? ''
  // Without a default number all three actions are offered, and the call dialog then opens without
  // a callee.
  const quickActions = defaultNumber?.availableQuickActions ?? (['call', 'message', 'fax'] as const)
  // Maps each quick action to the props of its button. The keys must match the names in
  // `quickActions`, while `action` is the button's own name for it, such as "newCall" for "call".
  const actions = {
    call: {
      action: 'newCall',
      // Like the other two handlers, records the click before opening the dialog, so the event
      // counts clicks and not completed calls.
      onClick: () => {
        track(ContactsAnalyticsEvent.ContactQuickActionClicked_Call)
        setModalState('callModal', {
          open: true,
          ...(defaultNumber && { callee: { contact: details, contactNumber: defaultNumber } }),
        })
      },
    },
    message: {
      action: 'newText',
      onClick: () => {
        track(ContactsAnalyticsEvent.ContactQuickActionClicked_Message)
        setModalState('messagingModal', { open: true, number })
      },
    },
    fax: {
      action: 'newFax',
      onClick: () => {
        track(ContactsAnalyticsEvent.ContactQuickActionClicked_Fax)
        setModalState('faxModal', { open: true, number })
      },
    },
  } as const
  // The message action also depends on texting being enabled, even if the number offers it.
  // Copying the link is tracked through `onCopied`, not on the click as with the other actions.
  return (
    <>
      {quickActions
        .filter(action => action !== 'message' || hasTexting)
        .map(action => (
          <QuickActionButton key={action} {...actions[action]} />
        ))}
      <CopyLinkButton
        path={`${AppRoute.CONTACTS}/${details.id}`}
        onCopied={() => track(ContactsAnalyticsEvent.ContactQuickActionClicked_Link)}
      />
      <BlockNumbersMenu numbers={numbers} />
    </>
  )
}
