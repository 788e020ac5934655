// What callers of a PBX hear while they wait: the playlists that it may choose from.
import { queryOptions } from '@tanstack/react-query'
import { isGone } from '@/core/cache/failures'
import { PLAYLISTS_QUERY_KEY } from '@/core/cache/query-keys'
import { takeAnswer } from '@/core/http/take-answer'
import type { Playlist } from '@/core/service/music-on-hold'
import { collectPages } from '@/core/service/paging'
import { getApiFamilies } from '@/core/session/use-api'

/** Everything that is known of them hangs below it. */
export const keyOfPlaylists = (pbxId: number) => [...PLAYLISTS_QUERY_KEY, pbxId]

/** Its own and those of the service, without their tracks. */
export function playlistsQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...keyOfPlaylists(pbxId), 'list'],
    queryFn: async ({ signal }) => {
      const { getPlaylists } = getApiFamilies().musicOnHold
      const response = await getPlaylists(pbxId, {}, { signal })
      // A PBX may have no playlist resource.
      if (isGone(response)) return []
      return collectPages(async offset =>
        takeAnswer(offset === 0 ? response : await getPlaylists(pbxId, { offset }, { signal })),
      )
    },
  })
}

/** Every PBX may play it, and none may change it. */
export function isOfService({ system = 0 }: Playlist): boolean {
  return system > 0
}

/** Nobody hears anything from a list without tracks: it can't be chosen. */
export function isPlayablePlaylist({
  type,
  track_count: count,
}: Pick<Playlist, 'type' | 'track_count'>): boolean {
  return type === 'stream' || count == null || count > 0
}
