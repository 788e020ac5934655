// Queries for the hold music of a PBX.
import { queryOptions } from '@tanstack/react-query'
import { isNotFoundError } from '@/core/cache/failures'
import { PLAYLISTS_KEY_PREFIX } from '@/core/cache/query-keys'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { Playlist } from '@/core/service/music-on-hold'
import { fetchAllListPages } from '@/core/service/pagination'
import { getApiFamilies } from '@/core/session/use-api'

/** Returns the start of the query keys of all playlists of a PBX. */
export const getPlaylistsKeyPrefix = (pbxId: number) => [...PLAYLISTS_KEY_PREFIX, pbxId]

/** Creates the query for the playlists of a PBX and those of the service, without their tracks. */
export function playlistsQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...getPlaylistsKeyPrefix(pbxId), 'list'],
    queryFn: async ({ signal }) => {
      const { getPlaylists } = getApiFamilies().musicOnHold
      const response = await getPlaylists(pbxId, {}, { signal })
      // This error means that the PBX has no playlists.
      if (isNotFoundError(response)) return []
      return fetchAllListPages(async offset =>
        unwrapResponse(offset === 0 ? response : await getPlaylists(pbxId, { offset }, { signal })),
      )
    },
  })
}

/** Returns whether the playlist belongs to the service. All PBXs can use it, but not change it. */
export function isBuiltInPlaylist({ system = 0 }: Playlist): boolean {
  return system > 0
}

/** Returns false for a playlist without tracks. It would be silent, so users can't select it. */
export function isPlayablePlaylist({
  type,
  track_count: count,
}: Pick<Playlist, 'type' | 'track_count'>): boolean {
  return type === 'stream' || count == null || count > 0
}
