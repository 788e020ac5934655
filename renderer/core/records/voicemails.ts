// Queries for voicemails, which the inbox and the call history share.
import { queryOptions } from '@tanstack/react-query'
import { findInCachedLists, replaceInCachedLists } from '@/core/cache/paged-list'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { VoicemailRecord } from '@/core/service/voicemails'
import { getApiFamilies } from '@/core/session/use-api'
import { assertContainerBelongsToPbx } from './pbx-records'

export const getVoicemailsKeyPrefix = (pbxId: number) => ['voicemails', pbxId]
export const getVoicemailListsKeyPrefix = (pbxId: number) => [...getVoicemailsKeyPrefix(pbxId), 'lists']

/**
 * Creates the query for a voicemail. If a cached list contains it, it shows immediately, and the list is updated with
 * the response. For a voicemail of another PBX the query fails like for a deleted one, so `isNotFoundError` returns
 * true for both.
 */
export function voicemailQuery(pbxId: number, voicemailId: number) {
  return queryOptions({
    queryKey: [...getVoicemailsKeyPrefix(pbxId), voicemailId],
    queryFn: async ({ signal }) => {
      const { getVoicemail, getVoicemails } = getApiFamilies().voicemails
      const voicemail = unwrapResponse(await getVoicemail(voicemailId, { signal }))
      if (!findInCachedLists(getVoicemailListsKeyPrefix(pbxId), voicemailId)) {
        const extensionId = voicemail.extension_id
        await assertContainerBelongsToPbx(pbxId, {
          kind: 'voicemailBox',
          id: extensionId,
          fetchFirstRecord: () => getVoicemails({ pbxId, extensionId, limit: 1, unread: 'all' }),
        })
      }
      replaceInCachedLists(getVoicemailListsKeyPrefix(pbxId), voicemail)
      return voicemail
    },
    initialData: () => findInCachedLists<VoicemailRecord>(getVoicemailListsKeyPrefix(pbxId), voicemailId),
    initialDataUpdatedAt: 0,
  })
}
