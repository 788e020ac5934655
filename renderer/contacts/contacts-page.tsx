/*
 * Joins the contact list and the detail panel, with the selected contact taken from the route and
 * the search text shared by both. The panel is keyed by the contact's id, so selecting another
 * contact mounts a new one with fresh state.
 */
import { ContactRound } from 'lucide-react'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { ContactsAnalyticsEvent } from '@/core/analytics/contacts-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { useUserSession } from '@/core/session/use-user-session'
import { clearStoredContactSource } from '@/people/contacts/selected-source'
import { useToggleListPanelBySelection } from '@/ui/list/list-panel'
import { NoSelection } from '@/ui/list/no-selection'
import { ResponsivePage } from '@/ui/list/responsive-page'
import { useDebouncedSearch } from '@/ui/search/use-debounced-search'
import { ContactPanel } from './details/contact-panel'
import { ContactList } from './list/contact-list'

const SEARCH_DELAY_MS = 500

/** The page with the list of contacts and the details of the selected one. */
export function ContactsPage() {
  const { t } = useTranslation()
  const pbxId = useUserSession(session => session.pbxId)
  // A missing or non-numeric id gives NaN, which becomes undefined, as does 0; "42" gives 42.
  const contactId = Number(useParams().contactId) || undefined
  const contactSearch = useDebouncedSearch({ delayMs: SEARCH_DELAY_MS })
  useToggleListPanelBySelection(contactId)
  useEffect(() => {
    if (contactId) telemetry.track(AnalyticsNamespace.CONTACTS, ContactsAnalyticsEvent.ContactSelected)
  }, [contactId])
  // Returns the function as the effect's cleanup, so the stored source is cleared when the page
  // unmounts, not when it opens.
  useEffect(() => clearStoredContactSource, [])
  // Stays below the hooks, which must run in the same order on each render.
  if (pbxId === undefined) return null
  return (
    <ResponsivePage
      openRecordId={contactId}
      listPanel={<ContactList pbxId={pbxId} selectedId={contactId} {...contactSearch} />}
      detailPanel={
        contactId ? (
          <ContactPanel key={contactId} pbxId={pbxId} contactId={contactId} search={contactSearch.search} />
        ) : (
          <NoSelection icon={ContactRound} message={t('contactsPage.emptyDetailMessage')} />
        )
      }
    />
  )
}
