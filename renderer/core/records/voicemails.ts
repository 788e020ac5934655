// Queries for voicemails, which the inbox and the call history share.
import { queryOptions } from '@tanstack/react-query'
import { findInLists, mendInLists } from '@/core/cache/paged-list'
import { takeAnswer } from '@/core/http/take-answer'
import type { VoicemailRecord } from '@/core/service/voicemails'
import { getApiFamilies } from '@/core/session/use-api'
import { assertBelongsToPbx } from './pbx-records'

export const keyOfVoicemails = (pbxId: number) => ['voicemails', pbxId]
export const keyOfVoicemailLists = (pbxId: number) => [...keyOfVoicemails(pbxId), 'lists']

/**
 * Creates the query for a voicemail. If a cached list contains it, it shows immediately, and the list is updated with
 * the response. For a voicemail of another PBX the query fails like for a deleted one, so `isGone` returns true for
 * both.
 */
export function voicemailQuery(pbxId: number, voicemailId: number) {
  return queryOptions({
    queryKey: [...keyOfVoicemails(pbxId), voicemailId],
    queryFn: async ({ signal }) => {
      const { getVoicemail, getVoicemails } = getApiFamilies().voicemails
      const voicemail = takeAnswer(await getVoicemail(voicemailId, { signal }))
      if (!findInLists(keyOfVoicemailLists(pbxId), voicemailId)) {
        const extensionId = voicemail.extension_id
        await assertBelongsToPbx(pbxId, {
          kind: 'voicemailBox',
          id: extensionId,
          fetchFirstRecord: () => getVoicemails({ pbxId, extensionId, limit: 1, unread: 'all' }),
        })
      }
      mendInLists(keyOfVoicemailLists(pbxId), voicemail)
      return voicemail
    },
    initialData: () => findInLists<VoicemailRecord>(keyOfVoicemailLists(pbxId), voicemailId),
    initialDataUpdatedAt: 0,
  })
}
