// The voicemail boxes that the user can access, with their unread counts.
import { queryOptions, useQuery } from '@tanstack/react-query'
import { queryClient } from '@/core/cache/query-client'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { getExtensionsKeyPrefix } from '@/core/records/extensions'
import type { Extension } from '@/core/service/extensions'
import { ownExtensionsQuery } from '@/core/session/session-queries'
import { getApiFamilies } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-session'
import { unreadCountPollingOptions } from '@/inbox/unread-count-polling-options'

const MAX_EXTENSIONS = 1000

const SHARED_BOX = 'ExtensionSharedVoicemailBox'

export interface VoicemailBox {
  id: number
  name: string
  isShared: boolean
  unreadCount: number
}

/** Creates the query for the boxes, which returns them by id. */
export function voicemailBoxesQuery(pbxId: number | undefined) {
  return queryOptions({
    ...ownExtensionsQuery(getApiFamilies(), pbxId),
    ...unreadCountPollingOptions,
    select: selectBoxes,
  })
}

/** Returns the number of unread voicemails in all boxes, or undefined until it is known. */
export function useUnreadVoicemailCount(): number | undefined {
  const pbxId = useUserSession(session => session.pbxId)
  return useQuery({ ...voicemailBoxesQuery(pbxId), select: countUnread }).data
}

/** Refetches the boxes of a PBX, unless a request is already in flight. */
export function refetchVoicemailBoxes(pbxId: number | undefined): void {
  const { queryKey } = voicemailBoxesQuery(pbxId)
  void queryClient.refetchQueries({ queryKey }, { cancelRefetch: false })
}

/** Creates the query for the boxes to which a voicemail can be moved, including those that the user can't access. */
export function voicemailMoveTargetsQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...getExtensionsKeyPrefix(pbxId), 'destinationBoxes'],
    queryFn: async ({ signal }) => {
      const query = { pbx_id: pbxId, include_voicemail_status: true, limit: MAX_EXTENSIONS }
      const { results } = unwrapResponse(
        await getApiFamilies().extensions.getAllExtensions(query, { signal }),
      )
      return results.filter(({ type, voicemail_enabled }) => voicemail_enabled === 1 || type === SHARED_BOX)
    },
  })
}

function readBox({ id, name, type, voicemail_status: status }: Extension): [number, VoicemailBox][] {
  const unreadCount = status?.unread_count ?? 0
  return status ? [[id, { id, name, isShared: type === SHARED_BOX, unreadCount }]] : []
}

function selectBoxes(extensions: readonly Extension[]): ReadonlyMap<number, VoicemailBox> {
  return new Map(extensions.flatMap(readBox))
}

function countUnread(extensions: readonly Extension[]): number {
  return [...selectBoxes(extensions).values()].reduce((total, { unreadCount }) => total + unreadCount, 0)
}
