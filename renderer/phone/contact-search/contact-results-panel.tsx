/*
 * Shows the contacts for a search text in a list that loads more on demand, or a hint while there
 * is no search. `search` drives the query, while `typedText` supplies the message and the number
 * that can be called directly. `Results` runs the queries and turns each contact into a row, whose
 * call button reports to `onStartCall`.
 */
import { useInfiniteQuery, useQuery } from '@tanstack/react-query'
import { Search, SearchX } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useUserSession } from '@/core/session/use-user-session'
import { getContactDetails } from '@/people/contacts/contact-details'
import { contactSourcesQuery, infiniteContactListQuery } from '@/people/contacts/contact-queries'
import { getInfiniteListProps } from '@/ui/list/infinite-list-props'
import { ScrollingList } from '@/ui/list/scrolling-list'
import { QueryContent } from '@/ui/placeholder/query-content'
import { getTypedNumber } from '@/ui/search/search-value'
import type { StartCallFunction } from '../out-of-call/use-start-call'
import { ContactResultRow, TypedNumberRow } from './contact-result-row'
import styles from './contact-results-panel.module.css'

interface ContactResultsPanelProps {
  /** The search text. A phone number contains only its digits, or some of them. */
  search: string
  /** The text in the field. */
  typedText: string
  onStartCall: StartCallFunction
}

/**
 * Shows the contacts that match the search. If there are none, or the search fails, a typed number can still be
 * called.
 */
export function ContactResultsPanel({ search, typedText, onStartCall }: ContactResultsPanelProps) {
  const { t } = useTranslation()
  // Returning here keeps `Results` unmounted, so its queries don't run for an empty search.
  if (!search) {
    return (
      <div className={styles.hint}>
        <Search size={64} strokeWidth={1} aria-hidden />
        <p>{t('contactCardsList.emptySearchText')}</p>
      </div>
    )
  }
  return (
    <section className={styles.results}>
      <h2 className={styles.heading}>{t('contactCardList.searchResults')}</h2>
      <Results {...{ search, typedText, onStartCall }} />
    </section>
  )
}

function Results({ search, typedText, onStartCall }: ContactResultsPanelProps) {
  const { t } = useTranslation()
  // Both queries below use this ID, which is 0 if the session has none.
  const pbxId = useUserSession(session => session.pbxId) ?? 0
  const list = useInfiniteQuery(infiniteContactListQuery(pbxId, { search }))
  // The list doesn't wait for the sources. Until they have loaded, `getContactDetails` gets
  // `undefined` for them.
  const { data: sources } = useQuery(contactSourcesQuery(pbxId))
  // Comes from the typed text, because `search` may contain only some of the digits. If the text
  // is no number, the offer to call it is left out, and an empty result shows an icon instead.
  const number = getTypedNumber(typedText)
  const typedNumber = number && <TypedNumberRow number={number} onStartCall={onStartCall} />
  // The typed number has two places: in the list's content if no contact matches, and below it if
  // no data could be loaded. `errorUpdateCount` stays above 0 during another attempt, so the
  // number remains callable until data arrives.
  return (
    <>
      <QueryContent query={list}>
        {contacts =>
          contacts.length === 0 ? (
            <>
              <p role="status" className={styles.message}>
                {t('contactCardList.noMatchingContacts')}"{typedText}"
              </p>
              {typedNumber || <SearchX size={64} strokeWidth={1} className={styles.icon} aria-hidden />}
            </>
          ) : (
            <ScrollingList
              className={styles.list}
              itemData={contacts}
              getItemKey={contact => contact.id}
              onBuildItemContent={(_index, contact) => (
                <ContactResultRow contact={getContactDetails(contact, sources)} onStartCall={onStartCall} />
              )}
              {...getInfiniteListProps(list)}
            />
          )
        }
      </QueryContent>
      {list.data === undefined && list.errorUpdateCount > 0 && typedNumber}
    </>
  )
}
