import { skipToken, useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { queryClient } from '@/core/cache/query-client'
import { EmitterService } from '@/core/events/event-bus'
import { EmitterEventType } from '@/core/events/messaging-events'
import { takeAnswer } from '@/core/http/take-answer'
import type { UserMessageGroup } from '@/core/service/messaging'
import { RealtimeEventType } from '@/core/service/realtime-frames'
import { useApi } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-state'
import { followReconnects } from '@/telephony/realtime/reconnects'
import { useWebSocket } from '@/telephony/realtime/use-web-socket'

const FRESH_MS = 30_000

/** The threads that the user has yet to read, over all groups; 0 until it is known. */
export function useUnreadThreadCount(): number {
  const { messaging } = useApi()
  const pbxId = useUserSession(session => session.pbxId)
  const { data } = useQuery({
    queryKey: keyOfGroups(pbxId),
    queryFn: pbxId
      ? async ({ signal }) => takeAnswer(await messaging.getMessageGroups(pbxId, { signal })).results
      : skipToken,
    staleTime: FRESH_MS,
    refetchOnWindowFocus: false,
    select: countUnread,
  })
  useEffect(
    () =>
      EmitterService.subscribe({
        eventType: EmitterEventType.MESSAGE_THREAD_MARKED_READ,
        callback: () => void refreshMessageGroups(pbxId),
      }),
    [pbxId],
  )
  const { subscribe } = useWebSocket()
  useEffect(() => {
    subscribe(RealtimeEventType.ThreadUpdated, {
      subscriptionToken: 'MessagingTab:ThreadUpdated',
      callback: () => void refreshMessageGroups(pbxId),
    })
    return followReconnects(() => void refreshMessageGroups(pbxId))
  }, [subscribe, pbxId])
  return data ?? 0
}

let isAsking = false
/** The PBX whose groups have changed since the last question. */
let changedPbxId: number | undefined

/**
 * Asks anew for the groups of this PBX: a text has come, or one was read. Many texts at once need one more answer,
 * not one each.
 */
export async function refreshMessageGroups(pbxId: number | undefined): Promise<void> {
  changedPbxId = pbxId
  if (isAsking) return
  isAsking = true
  while (changedPbxId !== undefined) {
    const queryKey = keyOfGroups(changedPbxId)
    changedPbxId = undefined
    await queryClient.refetchQueries({ queryKey })
  }
  isAsking = false
}

function countUnread(groups: UserMessageGroup[]): number {
  return groups.reduce((total, group) => total + group.unread_indicator_count, 0)
}

function keyOfGroups(pbxId: number | undefined) {
  return ['messageGroups', pbxId]
}
