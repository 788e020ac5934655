// Queries for the playlists and audio tracks of a PBX, and requests that change them.
import { queryOptions } from '@tanstack/react-query'
import { queryClient } from '@/core/cache/query-client'
import { HOLD_MUSIC_TRACKS_KEY_PREFIX } from '@/core/cache/query-keys'
import { updateCachedRecord } from '@/core/cache/saved-record'
import type { ApiResponse } from '@/core/http/api-response'
import { createRecordOnce } from '@/core/http/create-once'
import type { RequestOptions } from '@/core/http/transport'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { changeRecord, invalidateRecords } from '@/core/records/changes'
import { getPlaylistsKeyPrefix, playlistsQuery } from '@/core/records/playlists'
import type { Playlist } from '@/core/service/music-on-hold'
import { getApiFamilies } from '@/core/session/use-api'

/** Creates the query for a playlist with its tracks. */
export function playlistQuery(pbxId: number, playlistId: number) {
  return queryOptions({
    queryKey: [...getPlaylistsKeyPrefix(pbxId), playlistId],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().musicOnHold.getPlaylist(playlistId, { signal })),
  })
}

/** Creates the query for all tracks of a PBX, whether or not a playlist contains them. */
export function audioTracksQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...HOLD_MUSIC_TRACKS_KEY_PREFIX, pbxId],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().musicOnHold.getAudioTracks(pbxId, {}, { signal })).results,
  })
}

/** Creates the query for the URL of a track's audio. The URL expires after a while. */
export function audioTrackUrlQuery(pbxId: number, uuid: string) {
  return {
    queryKey: ['mohAudioTrack', pbxId, uuid],
    queryFn: async ({ signal }: { signal: AbortSignal }) =>
      unwrapResponse(await getApiFamilies().musicOnHold.getAudioTrack(pbxId, uuid, { signal })).file_url,
  }
}

export function createPlaylist(pbxId: number, name: string): Promise<Playlist> {
  const { musicOnHold } = getApiFamilies()
  return createRecordOnce({
    key: ['playlist', pbxId, name],
    create: () => changeRecord('playlist', musicOnHold.createPlaylist(pbxId, name)),
    findEqual: async () => {
      const { results } = unwrapResponse(await musicOnHold.getPlaylists(pbxId))
      return results.filter(playlist => playlist.name === name)
    },
  })
}

export async function renamePlaylist(pbxId: number, { id, type }: Playlist, name: string): Promise<void> {
  // An empty `url` would delete the address of a stream.
  const rest = type === 'stream' ? {} : ({ type, url: '' } as const)
  const saved = await changeRecord(
    'playlist',
    getApiFamilies().musicOnHold.updatePlaylist(id, { name, ...rest }),
  )
  await updateCachedRecord(playlistQuery(pbxId, id).queryKey, saved)
}

export function deletePlaylist(playlistId: number): Promise<unknown> {
  return changeRecord('playlist', getApiFamilies().musicOnHold.deletePlaylist(playlistId))
}

/** Updates the cached list before the service responds, and restores it if the request fails. */
export async function setAsDefaultPlaylist(pbxId: number, playlistId: number): Promise<void> {
  const { queryKey } = playlistsQuery(pbxId)
  // A pending response would overwrite the change.
  await queryClient.cancelQueries({ queryKey })
  const previousPlaylists = queryClient.getQueryData(queryKey)
  queryClient.setQueryData(queryKey, playlists =>
    playlists?.map(playlist => ({ ...playlist, is_default: playlist.id === playlistId })),
  )
  try {
    unwrapResponse(await getApiFamilies().musicOnHold.setDefaultPlaylist(pbxId, playlistId))
  } catch (failure) {
    queryClient.setQueryData(queryKey, previousPlaylists)
    throw failure
  } finally {
    void invalidateRecords('playlist')
  }
}

export function addAudioTrackToPlaylist(playlistId: number, trackId: number): Promise<unknown> {
  return changeTracks(getApiFamilies().musicOnHold.addTrack(playlistId, trackId))
}

export function removeAudioTrackFromPlaylist(playlistId: number, trackId: number): Promise<unknown> {
  return changeTracks(getApiFamilies().musicOnHold.removeTrack(playlistId, trackId))
}

export async function uploadTrackToLibrary(
  pbxId: number,
  track: { name: string; file: File },
  options: RequestOptions,
): Promise<void> {
  const { musicOnHold } = getApiFamilies()
  await createRecordOnce({
    key: ['audioTrack', pbxId, track.name, track.file.name, track.file.size],
    create: async () => unwrapResponse(await musicOnHold.createAudioTrack(pbxId, track, options)),
    findEqual: async () => {
      const { results } = unwrapResponse(await musicOnHold.getAudioTracks(pbxId))
      return results.filter(({ name }) => name === track.name)
    },
  })
  await invalidateRecords('audioTrack')
}

export async function deleteTrackFromLibrary(pbxId: number, uuid: string): Promise<void> {
  // The service also removes the track from all playlists.
  await changeRecord('audioTrack', getApiFamilies().musicOnHold.deleteAudioTrack(pbxId, uuid))
}

/** Resolves once the playlist has been refetched, so that a track can't be added twice. */
async function changeTracks(request: Promise<ApiResponse<unknown>>): Promise<void> {
  try {
    unwrapResponse(await request)
  } finally {
    await invalidateRecords('playlist')
  }
}
