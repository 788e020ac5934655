// The voicemail boxes that the user may hear, with what is new in each.
import { queryOptions, useQuery } from '@tanstack/react-query'
import { queryClient } from '@/core/cache/query-client'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { extensionsQueryKey } from '@/core/records/extensions'
import type { Extension } from '@/core/service/extensions'
import { ownExtensionsQuery } from '@/core/session/session-queries'
import { getApiFamilies } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-state'
import { badgePolicy } from '../badge-policy'

const MOST_EXTENSIONS = 1000

const SHARED_BOX = 'ExtensionSharedVoicemailBox'

export interface VoicemailBox {
  id: number
  name: string
  isShared: boolean
  unreadCount: number
}

/** By their ids. */
export function voicemailBoxesQuery(pbxId: number | undefined) {
  return queryOptions({
    ...ownExtensionsQuery(getApiFamilies(), pbxId),
    ...badgePolicy,
    select: selectBoxes,
  })
}

/** Over all boxes, once it is known. */
export function useUnreadVoicemailCount(): number | undefined {
  const pbxId = useUserSession(session => session.pbxId)
  return useQuery({ ...voicemailBoxesQuery(pbxId), select: countUnread }).data
}

/** Asks anew for the boxes of this PBX, unless they are on their way. */
export function refreshVoicemailBoxes(pbxId: number | undefined): void {
  const { queryKey } = voicemailBoxesQuery(pbxId)
  void queryClient.refetchQueries({ queryKey }, { cancelRefetch: false })
}

/** Where a voicemail can be moved: also boxes that the user may not hear. */
export function destinationBoxesQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...extensionsQueryKey(pbxId), 'destinationBoxes'],
    queryFn: async ({ signal }) => {
      const query = { pbx_id: pbxId, include_voicemail_status: true, limit: MOST_EXTENSIONS }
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
