// Handles new texts on every page: updates the badge and the cached thread, and shows a notification and the popup.
import { useEffect, useEffectEvent } from 'react'
import { useNavigate } from 'react-router'
import { createBatchedCallback } from '@/core/cache/batched-callback'
import { queryClient } from '@/core/cache/query-client'
import { usePopupWindow } from '@/core/desktop/popup-window'
import { useNotifications } from '@/core/notifications/notifications'
import { AppRoute } from '@/core/page/app-route'
import { PBX_ID_PARAMETER } from '@/core/page/pbx-parameter'
import { RealtimeEventType } from '@/core/service/realtime-frames'
import { useUserSession } from '@/core/session/use-user-session'
import { getCurrentPbxId } from '@/core/session/user-session-record'
import { appI18n } from '@/core/texts/app-i18n'
import { watchRealtimeReconnects } from '@/telephony/realtime/reconnects'
import { useWebSocket } from '@/telephony/realtime/use-web-socket'
import { announceReceivedTextToScreenReaders } from './message-announcement'
import { ownMessageGroupsQuery, refetchOwnMessageGroups } from './message-groups'
import { refetchMessages } from './message-queries'
import { isThreadOpen, isThreadOpenInAnyTab } from './open-thread'
import { type ReportedText, receivedTexts } from './received-texts'
import { getThreadName } from './thread-name'
import { invalidateThreadsAndMessages, markOpenThreadRead, refetchThread } from './thread-queries'

/** Watches the texts of the selected PBX. Only the signed-in main window uses it. */
export function useHandleReceivedTexts(): void {
  const navigate = useNavigate()
  const { sendNotification } = useNotifications()
  const popup = usePopupWindow()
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
    const unsubscribe = watchReceivedTexts({
      pbxId,
      subscribe,
      popup,
      notify: text => void notify(text, { pbxId, signal }),
    })
    return () => {
      abortController.abort()
      unsubscribe()
    }
  }, [subscribe, pbxId, popup])
}

interface ReceivedTextsContext {
  pbxId: number
  subscribe: ReturnType<typeof useWebSocket>['subscribe']
  popup: ReturnType<typeof usePopupWindow>
  notify: (text: ReportedText) => void
}

/** Updates threads after events, and tells the user about new texts. Returns the function that unsubscribes. */
function watchReceivedTexts(context: ReceivedTextsContext): () => void {
  const { pbxId, subscribe, popup } = context
  const updateThreadSoon = createBatchedCallback(async (threadIds: number[]) => {
    // These texts are marked as read first, so that neither the list nor the badge shows them as unread.
    await Promise.allSettled(threadIds.filter(isThreadOpen).map(id => markReceivedTextsRead(pbxId, id)))
    await Promise.allSettled([
      refetchOwnMessageGroups(pbxId),
      ...threadIds.map(id => updateThread(context, id)),
    ])
  })
  const refreshThreads = async () => {
    invalidateThreadsAndMessages(pbxId)
    // Removes the texts from the popup that were read in the meantime.
    for (const threadId of await popup.listThreadIdsInPopup()) updateThreadSoon(threadId)
  }
  const refreshAll = () => {
    void refetchOwnMessageGroups(pbxId)
    void refreshThreads()
  }

  subscribe(RealtimeEventType.MessageReceived, {
    subscriptionToken: 'texts',
    callback: ({ payload, eventId }) => {
      if (!payload) return
      const { threadId } = payload
      const received = receivedTexts.get(threadId)
      const reported = [...(received?.reported ?? []), { payload, eventId }]
      receivedTexts.set(threadId, { ...received, reported, isUnfetched: true })
      updateThreadSoon(threadId)
    },
  })
  subscribe(RealtimeEventType.ThreadUpdated, {
    subscriptionToken: 'texts',
    callback: ({ payload }) => payload && updateThreadSoon(payload.id),
  })
  subscribe(RealtimeEventType.GroupUpdated, { subscriptionToken: 'texts', callback: refreshAll })
  // No events of this PBX were received while another one was selected.
  void queryClient.invalidateQueries({ queryKey: ownMessageGroupsQuery(pbxId).queryKey })
  void refreshThreads()
  const unsubscribe = watchRealtimeReconnects(refreshAll)
  return () => {
    unsubscribe()
    receivedTexts.clear()
  }
}

/** Marks the new texts of an open thread as read, and fetches them. */
async function markReceivedTextsRead(pbxId: number, threadId: number): Promise<void> {
  const received = receivedTexts.get(threadId)
  if (!received?.isUnfetched) return
  received.reported = []
  await Promise.allSettled([markOpenThreadRead(pbxId, threadId), refetchMessages(pbxId, threadId)])
}

/** Fetches a thread, and tells the user about its new texts unless they are looking at them. */
async function updateThread({ pbxId, popup, notify }: ReceivedTextsContext, threadId: number): Promise<void> {
  const fetched = receivedTexts.get(threadId)
  if (fetched) fetched.isUnfetched = false
  const thread = await refetchThread(pbxId, threadId)
  if (getCurrentPbxId() !== pbxId) return
  // An event may have replaced the entry since the request started.
  const received = receivedTexts.get(threadId)
  const latest = thread?.latest_message
  const previousId = received?.latestMessageId
  const isLatestNew = previousId !== latest?.id
  // The event of a new text may follow that of its thread.
  if (received && thread) received.latestMessageId = latest?.id
  if (thread?.unread_message_count === 0) {
    // The reported texts were read elsewhere.
    if (received && previousId && isLatestNew) received.reported = []
    return popup.removeReadTexts(({ id }) => id === threadId)
  }
  if (!received) return
  const texts = received.reported
  received.reported = []
  if (isThreadOpen(threadId) || (await isThreadOpenInAnyTab(threadId))) return

  const groups = queryClient.getQueryData(ownMessageGroupsQuery(pbxId).queryKey)
  for (const text of texts.slice(-(thread?.unread_message_count ?? texts.length))) {
    const isForUser = groups?.some(({ id }) => id === text.payload.group.id) ?? thread !== undefined
    if (isForUser) notify(text)
  }
  if (!thread || !isLatestNew || latest?.direction !== 'inbound') return
  announceReceivedTextToScreenReaders(getThreadName(thread), latest.body)
  await popup.addTextToPopupQueue([thread])
}
