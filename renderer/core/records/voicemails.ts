// Voicemails, as the inbox and the calls on which they were left show them.
import { queryOptions } from '@tanstack/react-query'
import { findInLists, mendInLists } from '@/core/cache/paged-list'
import { takeAnswer } from '@/core/http/take-answer'
import type { VoicemailRecord } from '@/core/service/voicemails'
import { getApiFamilies } from '@/core/session/use-api'

export const keyOfVoicemails = (pbxId: number) => ['voicemails', pbxId]
export const keyOfVoicemailLists = (pbxId: number) => [...keyOfVoicemails(pbxId), 'lists']

/** One that is listed shows at once; whatever is learnt of it stands in the lists too. */
export function voicemailQuery(pbxId: number, voicemailId: number) {
  return queryOptions({
    queryKey: [...keyOfVoicemails(pbxId), voicemailId],
    queryFn: async ({ signal }) => {
      const voicemail = takeAnswer(await getApiFamilies().voicemails.getVoicemail(voicemailId, { signal }))
      mendInLists(keyOfVoicemailLists(pbxId), voicemail)
      return voicemail
    },
    initialData: () => findInLists<VoicemailRecord>(keyOfVoicemailLists(pbxId), voicemailId),
    initialDataUpdatedAt: 0,
  })
}
