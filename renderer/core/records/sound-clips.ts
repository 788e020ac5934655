// Queries for the sound clips of a PBX: greetings and announcements.
import { queryOptions } from '@tanstack/react-query'
import { SOUND_CLIPS_KEY_PREFIX } from '@/core/cache/query-keys'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { fetchAllListPages } from '@/core/service/pagination'
import { getApiFamilies } from '@/core/session/use-api'

const PAGE_SIZE = 1000

/** Returns the start of the query keys of all sound clips of a PBX. */
export const getSoundClipsKeyPrefix = (pbxId: number) => [...SOUND_CLIPS_KEY_PREFIX, pbxId]

/** Creates the query for all sound clips of a PBX, sorted by name. */
export function soundClipsQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...getSoundClipsKeyPrefix(pbxId), 'all'],
    queryFn: async ({ signal }) => {
      const query = { pbx_id: pbxId, limit: PAGE_SIZE, ordering: 'name' }
      return fetchAllListPages(async offset =>
        unwrapResponse(
          await getApiFamilies().soundClips.getSoundClips(
            { ...query, ...(offset && { offset }) },
            { signal },
          ),
        ),
      )
    },
  })
}
