import { useInfiniteQuery } from '@tanstack/react-query'
import { memo, useCallback, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { getInfiniteListProps } from '@/ui/list/infinite-list-props'
import { QueryContent } from '@/ui/placeholder/query-content'
import { Composer } from '../composer/composer'
import { useSelectedAttachment } from '../composer/selected-attachment'
import { useDraftFile } from '../message-drafts'
import { fetchMessageFileUrl, infiniteMessageListQuery } from '../message-queries'
import { discardText, resendText, type UnsentText, useUnsentTexts } from '../unsent-texts'
import { MessageList } from './message-list'
import styles from './messages-and-composer.module.css'
import { useMessageAnnouncements } from './use-message-announcements'

interface ConversationProps {
  pbxId: number
  threadId: number
  contactName: string
}

/** Shows the messages of a thread above the field for the next one. */
export function MessagesAndComposer({ pbxId, threadId, contactName }: ConversationProps) {
  const { t } = useTranslation()
  const attachment = useSelectedAttachment(useDraftFile(threadId))
  return (
    <div {...attachment.getRootProps()} className={styles.conversation}>
      <Messages {...{ pbxId, threadId, contactName }} />
      <Composer {...{ pbxId, threadId, contactName, attachment }} />
      {attachment.isDraggedOver && <div className={styles.target}>{t('messagingThread.dropFileToSend')}</div>}
    </div>
  )
}

/** Memoized, so that typing a text doesn't render thousands of messages again. */
const Messages = memo(function Messages({ pbxId, threadId, contactName }: ConversationProps) {
  const list = useInfiniteQuery(infiniteMessageListQuery(pbxId, threadId))
  const unsent = useUnsentTexts(threadId)
  useMessageAnnouncements(list.data, contactName)
  const box = useRef<HTMLDivElement>(null)
  /** The pressed button is unmounted, so the focus moves to the text field. */
  const focusComposer = () => box.current?.parentElement?.querySelector('textarea')?.focus()
  const retry = (text: UnsentText) => {
    focusComposer()
    void resendText(pbxId, text)
  }
  const discard = (text: UnsentText) => {
    focusComposer()
    void discardText(text)
  }
  const renewAddress = useCallback(
    (messageId: number, fileIndex: number) => fetchMessageFileUrl({ pbxId, threadId, messageId, fileIndex }),
    [pbxId, threadId],
  )
  return (
    <div ref={box} className={styles.messages}>
      <QueryContent query={list}>
        {messages => (
          <MessageList
            {...{ messages, unsent, contactName }}
            infiniteListProps={getInfiniteListProps(list)}
            onRetry={retry}
            onDiscard={discard}
            renewAddress={renewAddress}
          />
        )}
      </QueryContent>
    </div>
  )
})
