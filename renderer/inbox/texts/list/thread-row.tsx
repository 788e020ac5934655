/*
 * Shows a thread as a row of the list, with the searched part of its name marked, a line about its
 * latest text and a dot while it has unread messages. The row keeps no state of its own: the
 * selection, the search and the click handler come from the parent, and a hook tells by thread id
 * whether a text has failed.
 */
import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import { createDateFormatter } from '@/core/formats/date-formatter'
import type { MessageThread } from '@/core/service/messaging'
import { ListItem } from '@/ui/list/list-item'
import { isPhoneLikeInput } from '@/ui/search/search-value'
import { HighlightedText } from '@/ui/text/highlighted-text'
import { getThreadName } from '../thread-name'
import { useHasFailedText } from '../unsent-texts'
import styles from './thread-row.module.css'

/** Characters of formatted phone numbers that a search may leave out. */
const NUMBER_SEPARATORS = ['-', ' ', '(', ')']

interface ThreadRowProps {
  thread: MessageThread
  isSelected: boolean
  search: string
  /**
   * Has to stay the same function between renders. `memo` compares props by identity, so a new one
   * would render the row again.
   */
  onSelect: (thread: MessageThread) => void
}

/** Memoized, since each new text moves the other rows down without changing them. */
export const ThreadRow = memo(function ThreadRow({ thread, isSelected, search, onSelect }: ThreadRowProps) {
  const { t, i18n } = useTranslation()
  const isUnread = thread.unread_message_count > 0
  // A failed text takes the place of the latest message in the subtitle.
  const hasFailedText = useHasFailedText(thread.id)
  const { body, files, direction } = thread.latest_message ?? { body: '', files: [], direction: undefined }
  const file = t(`messagingPage.textPlaceholder.${direction === 'inbound' ? 'receivedFile' : 'fileSent'}`)
  return (
    <ListItem
      title={
        <HighlightedText
          className={search ? styles.searched : isUnread ? undefined : styles.read}
          query={search}
          {...(isPhoneLikeInput(search) && { permutationFilters: NUMBER_SEPARATORS })}
        >
          {getThreadName(thread)}
        </HighlightedText>
      }
      subTitle={
        hasFailedText ? (
          <span className={styles.failed}>{t('messageInput.statusMessage.failedToUpload')}</span>
        ) : (
          body || (files && file)
        )
      }
      date={createDateFormatter(i18n.language, {}).format(new Date(thread.updated_at))}
      shouldShowUnreadDot={isUnread}
      activated={isSelected}
      onClick={() => onSelect(thread)}
    />
  )
})
