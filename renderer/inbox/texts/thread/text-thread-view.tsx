import { useQuery } from '@tanstack/react-query'
import { MessageSquareText } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { noop } from '@/core/page/noop'
import type { MessageThread } from '@/core/service/messaging'
import { useUserSession } from '@/core/session/use-user-session'
import { NoSelection } from '@/ui/list/no-selection'
import { QueryContent } from '@/ui/placeholder/query-content'
import { refetchOwnMessageGroups } from '../message-groups'
import { useIsThreadOpen } from '../open-thread'
import { hasUnfetchedMessages } from '../received-texts'
import { getThreadName } from '../thread-name'
import { markOpenThreadRead, threadQuery } from '../thread-queries'
import { MessagesAndComposer } from './messages-and-composer'
import { TextingUpsell } from './texting-upsell'
import { ThreadHeader } from './thread-header'

/** After a return to the window, a thread must stay open this long to count as read. The user may want another one. */
const RETURN_DELAY_MS = 1_000

interface TextThreadViewProps {
  pbxId: number
  threadId: number
}

export function TextThreadView({ pbxId, threadId }: TextThreadViewProps) {
  const { t } = useTranslation()
  const hasTexting = useUserSession(session => session.messagingEnabled)
  const thread = useQuery(threadQuery(pbxId, threadId))
  useMarkThreadRead(pbxId, threadId, thread.data)
  if (!hasTexting) return <TextingUpsell />
  return (
    <QueryContent
      query={thread}
      notFound={<NoSelection icon={MessageSquareText} message={t('messagingPage.emptyDetailViewMessage')} />}
    >
      {loadedThread => (
        <>
          <ThreadHeader pbxId={pbxId} thread={loadedThread} />
          <MessagesAndComposer pbxId={pbxId} threadId={threadId} contactName={getThreadName(loadedThread)} />
        </>
      )}
    </QueryContent>
  )
}

/** Marks the thread as read while the user looks at it, and again after each new text. */
function useMarkThreadRead(pbxId: number, threadId: number, thread: MessageThread | undefined): void {
  const isOpen = useIsThreadOpen(threadId)
  const isUnread = isOpen && Boolean(thread?.unread_message_count)
  const latestId = thread?.latest_message?.id
  const hasLeftWindow = useRef(false)
  useEffect(() => {
    // On a narrow page, the list may hide the thread while the user stays in the window.
    if (!isOpen) hasLeftWindow.current = document.visibilityState === 'hidden' || !document.hasFocus()
  }, [isOpen])
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new text must be marked as read
  useEffect(() => {
    // If an event has reported a new message, the handler of the event marks the thread as read.
    if (!isUnread || hasUnfetchedMessages(threadId)) return
    const markRead = () =>
      markOpenThreadRead(pbxId, threadId).then(() => refetchOwnMessageGroups(pbxId), noop)
    const timer = setTimeout(markRead, hasLeftWindow.current ? RETURN_DELAY_MS : 0)
    return () => clearTimeout(timer)
  }, [pbxId, threadId, isUnread, latestId])
}
