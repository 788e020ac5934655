// Handles new texts on every page: updates the badge and the cached thread, and shows a notification and the popup.
import { useEffect, useEffectEvent } from 'react'
import { useNavigate } from 'react-router'
import { createBatchedCallback } from '@/core/cache/batched-callback'
import { queryClient } from '@/core/cache/query-client'
import { usePopupWindow } from '@/core/desktop/popup-window'
import { useNotifications } from '@/core/notifications/notifications'
import { AppRoute } from '@/core/page/app-route'
import { PBX_ID_PARAMETER } from '@/core/page/pbx-parameter'
import { RealtimeEventType, type RealtimePayloads } from '@/core/service/realtime-frames'
import { useUserSession } from '@/core/session/use-user-session'
import { getCurrentPbxId } from '@/core/session/user-session-record'
import { appI18n } from '@/core/texts/app-i18n'
import { watchRealtimeReconnects } from '@/telephony/realtime/reconnects'
import { useWebSocket } from '@/telephony/realtime/use-web-socket'
import { announceReceivedTextToScreenReaders } from './message-announcement'
import { ownMessageGroupsQuery, refetchOwnMessageGroups } from './message-groups'
import { refetchMessages } from './message-queries'
import { isThreadOpen, isThreadOpenInAnyTab, threadIdsWithUnfetchedMessages } from './open-thread'
import { getThreadName } from './thread-name'
import { invalidateThreadsAndMessages, markOpenThreadRead, refetchThread } from './thread-queries'

/** A text that an event has reported. */
interface ReportedText {
  payload: RealtimePayloads['MessageReceived']
  eventId: number | undefined
}

/** Watches the texts of the selected PBX. Only the signed-in main window uses it. */
export function useHandleReceivedTexts(): void {
  const navigate = useNavigate()
  const { sendNotification } = useNotifications()
  const { addTextToPopupQueue, removeReadTexts, listThreadIdsInPopup } = usePopupWindow()
  const { subscribe } = useWebSocket()
  const pbxId = useUserSession(session => session.pbxId)

  const notify = useEffectEvent(
    ({ payload, eventId }: ReportedText, context: { pbxId: number; signal: AbortSignal }) => {
      const { threadId, text } = payload
      return sendNotification({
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
    const { signal } = abortController
    /** By thread. A text stays here until a response contains an unread one, because its event may come too early. */
    const reportedTexts = new Map<number, ReportedText[]>()
    /** The last known message of each thread with a reported text. A later one is new to the user. */
    const latestMessageIds = new Map<number, number | undefined>()

    /** Fetches a thread, and tells the user about its new texts unless they are looking at them. */
    const updateThread = async (threadId: number): Promise<void> => {
      threadIdsWithUnfetchedMessages.delete(threadId)
      const thread = await refetchThread(pbxId, threadId)
      if (getCurrentPbxId() !== pbxId) return
      const latest = thread?.latest_message
      const previousId = latestMessageIds.get(threadId)
      const isLatestNew = latestMessageIds.has(threadId) && previousId !== latest?.id
      // The event of a new text may follow that of its thread.
      if (thread && isLatestNew) latestMessageIds.set(threadId, latest?.id)
      if (thread?.unread_message_count === 0) {
        // The reported texts were read elsewhere.
        if (previousId && isLatestNew) reportedTexts.delete(threadId)
        return removeReadTexts(({ id }) => id === threadId)
      }
      const texts = reportedTexts.get(threadId) ?? []
      reportedTexts.delete(threadId)
      if (isThreadOpen(threadId) || (await isThreadOpenInAnyTab(threadId))) return

      const groups = queryClient.getQueryData(ownMessageGroupsQuery(pbxId).queryKey)
      for (const text of texts.slice(-(thread?.unread_message_count ?? texts.length))) {
        const isForUser = groups?.some(({ id }) => id === text.payload.group.id) ?? thread !== undefined
        if (isForUser) void notify(text, { pbxId, signal })
      }
      if (!thread || !isLatestNew || latest?.direction !== 'inbound') return
      announceReceivedTextToScreenReaders(getThreadName(thread), latest.body)
      await addTextToPopupQueue([thread])
    }
    const updateThreadSoon = createBatchedCallback(async (threadIds: number[]) => {
      const openIds = threadIds.filter(id => threadIdsWithUnfetchedMessages.has(id) && isThreadOpen(id))
      for (const id of openIds) reportedTexts.delete(id)
      // These texts are marked as read first, so that neither the list nor the badge shows them as unread.
      await Promise.allSettled(
        openIds.flatMap(id => [markOpenThreadRead(pbxId, id), refetchMessages(pbxId, id)]),
      )
      await Promise.allSettled([refetchOwnMessageGroups(pbxId), ...threadIds.map(updateThread)])
    })

    subscribe(RealtimeEventType.MessageReceived, {
      subscriptionToken: 'texts',
      callback: ({ payload, eventId }) => {
        if (!payload) return
        const { threadId } = payload
        threadIdsWithUnfetchedMessages.add(threadId)
        reportedTexts.set(threadId, [...(reportedTexts.get(threadId) ?? []), { payload, eventId }])
        if (!latestMessageIds.has(threadId)) latestMessageIds.set(threadId, undefined)
        updateThreadSoon(threadId)
      },
    })
    subscribe(RealtimeEventType.ThreadUpdated, {
      subscriptionToken: 'texts',
      callback: ({ payload }) => payload && updateThreadSoon(payload.id),
    })
    const refreshThreads = async () => {
      invalidateThreadsAndMessages(pbxId)
      // Removes the texts from the popup that were read in the meantime.
      for (const threadId of await listThreadIdsInPopup()) updateThreadSoon(threadId)
    }
    const refreshAll = () => {
      void refetchOwnMessageGroups(pbxId)
      void refreshThreads()
    }
    subscribe(RealtimeEventType.GroupUpdated, { subscriptionToken: 'texts', callback: refreshAll })
    // No events of this PBX were received while another one was selected.
    void queryClient.invalidateQueries({ queryKey: ownMessageGroupsQuery(pbxId).queryKey })
    void refreshThreads()
    const unsubscribe = watchRealtimeReconnects(refreshAll)
    return () => {
      abortController.abort()
      unsubscribe()
    }
  }, [subscribe, pbxId, addTextToPopupQueue, removeReadTexts, listThreadIdsInPopup])
}
