import { skipToken, useQuery } from '@tanstack/react-query'
import { queryClient } from '@/core/cache/query-client'
import { takeAnswer } from '@/core/http/take-answer'
import type { Extension } from '@/core/service/extensions'
import { useApi } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-state'

const MOST_BOXES = 999
/** A voicemail is left without a word to the page: it has to ask. */
const ASK_EVERY_MS = 5 * 60_000

/** Over all boxes that the user may hear; 0 until it is known. */
export function useUnreadVoicemailCount(): number {
  const { extensions } = useApi()
  const pbxId = useUserSession(session => session.pbxId)
  const { data } = useQuery({
    queryKey: keyOfBoxes(pbxId),
    queryFn: pbxId
      ? async ({ signal }) =>
          takeAnswer(await extensions.listLegacy({ pbx_id: pbxId, limit: MOST_BOXES }, { signal })).results
      : skipToken,
    refetchInterval: ASK_EVERY_MS,
    select: countUnread,
  })
  return data ?? 0
}

/** Asks anew for the boxes of this PBX, unless they are on their way. */
export function refreshVoicemailBoxes(pbxId: number | undefined): void {
  void queryClient.refetchQueries({ queryKey: keyOfBoxes(pbxId), exact: true }, { cancelRefetch: false })
}

function countUnread(boxes: Extension[]): number {
  return boxes.reduce((total, box) => total + (box.voicemail_status?.unread_count ?? 0), 0)
}

function keyOfBoxes(pbxId: number | undefined) {
  return ['extensions', pbxId]
}
