// Handles new texts on every page: updates the badge and the cached thread, and shows a notification and the popup.
import { useEffect, useEffectEvent } from 'react'
import { useNavigate } from 'react-router'
import { createBatchedCallback } from '@/core/cache/batched-callback'
import { queryClient } from '@/core/cache/query-client'
import type { PopupMessageThread } from '@/core/desktop/popup-text-queue'
import { usePopupWindow } from '@/core/desktop/popup-window'
import { useNotifications } from '@/core/notifications/notifications'
import { AppRoute } from '@/core/page/app-route'
import { PBX_ID_PARAMETER } from '@/core/page/pbx-parameter'
import { RealtimeEventType, type RealtimeMessage } from '@/core/service/realtime-frames'
import { useUserSession } from '@/core/session/use-user-session'
import { getCurrentPbxId } from '@/core/session/user-session-record'
import { appI18n } from '@/core/texts/app-i18n'
import { watchRealtimeReconnects } from '@/telephony/realtime/reconnects'
import { useWebSocket } from '@/telephony/realtime/use-web-socket'
import { announceReceivedTextToScreenReaders } from './message-announcement'
import { ownMessageGroupsQuery, refetchOwnMessageGroups } from './message-groups'
import { refetchMessages } from './message-queries'
import { isThreadOpen, threadIdsWithUnfetchedMessages } from './open-thread'
import { getThreadName } from './thread-name'
import { invalidateThreadsAndMessages, markThreadRead, refetchThread } from './thread-queries'

/** Watches the texts of the selected PBX. Only the signed-in main window uses it. */
export function useHandleReceivedTexts(): void {
  const navigate = useNavigate()
  const { sendNotification } = useNotifications()
  const { addTextToPopupQueue, removeReadTexts } = usePopupWindow()
  const { subscribe } = useWebSocket()
  const pbxId = useUserSession(session => session.pbxId)

  const notify = useEffectEvent(
    async (
      { payload, eventId }: RealtimeMessage<'MessageReceived'>,
      context: { pbxId: number; signal: AbortSignal },
    ) => {
      if (!payload || isThreadOpen(payload.threadId)) return
      const { threadId, text, group } = payload
      const groups = await queryClient.fetchQuery(ownMessageGroupsQuery(context.pbxId)).catch(() => [])
      if (!groups.some(({ id }) => id === group.id) || getCurrentPbxId() !== context.pbxId) return
      await sendNotification({
        title: appI18n.t('messagingThread.messageReceived'),
        body: text || appI18n.t('a11y.messages.attachment'),
        // Two texts may be equal, but their events have different ids. The id of an event is the same in all tabs.
        tag: `text ${threadId} ${eventId ?? text}`,
        signal: context.signal,
        // The system may report a click after the user has switched to another PBX.
        onClick: () =>
          navigate(`${AppRoute.MESSAGING}?threadId=${threadId}&${PBX_ID_PARAMETER}=${context.pbxId}`),
      })
    },
  )

  useEffect(() => {
    if (!pbxId) return
    const abortController = new AbortController()
    const refreshThread = async (threadId: number): Promise<void> => {
      const hasNewMessage = threadIdsWithUnfetchedMessages.delete(threadId)
      const thread = await refetchThread(pbxId, threadId)
      if (getCurrentPbxId() !== pbxId) return
      if (thread?.unread_message_count === 0) await removeReadTexts(({ id }) => id === threadId)
      if (!hasNewMessage || !thread || !hasUnreadReceivedMessage(thread)) return
      // The user may have opened the thread while it was being fetched.
      if (!isThreadOpen(threadId)) {
        announceReceivedTextToScreenReaders(getThreadName(thread), thread.latest_message?.body)
        await addTextToPopupQueue([thread])
      } else if (!threadIdsWithUnfetchedMessages.has(threadId)) await markThreadRead(pbxId, threadId)
    }
    const updateThread = createBatchedCallback(async (threadIds: number[]) => {
      const openThreadIds = threadIds.filter(id => threadIdsWithUnfetchedMessages.has(id) && isThreadOpen(id))
      await Promise.allSettled(
        openThreadIds.flatMap(id => [markThreadRead(pbxId, id), refetchMessages(pbxId, id)]),
      )
      await Promise.allSettled([refetchOwnMessageGroups(pbxId), ...threadIds.map(refreshThread)])
    })

    subscribe(RealtimeEventType.MessageReceived, {
      subscriptionToken: 'texts',
      callback: event => {
        const { payload } = event
        if (!payload) return
        threadIdsWithUnfetchedMessages.add(payload.threadId)
        updateThread(payload.threadId)
        void notify(event, { pbxId, signal: abortController.signal })
      },
    })
    subscribe(RealtimeEventType.ThreadUpdated, {
      subscriptionToken: 'texts',
      callback: ({ payload }) => payload && updateThread(payload.id),
    })
    const refreshAll = () => {
      void refetchOwnMessageGroups(pbxId)
      invalidateThreadsAndMessages(pbxId)
    }
    subscribe(RealtimeEventType.GroupUpdated, { subscriptionToken: 'texts', callback: refreshAll })
    // No events of this PBX were received while another one was selected.
    refreshAll()
    const unsubscribe = watchRealtimeReconnects(refreshAll)
    return () => {
      abortController.abort()
      unsubscribe()
    }
  }, [subscribe, pbxId, addTextToPopupQueue, removeReadTexts])
}

function hasUnreadReceivedMessage({ unread_message_count, latest_message }: PopupMessageThread): boolean {
  return unread_message_count > 0 && latest_message?.direction === 'inbound'
}
