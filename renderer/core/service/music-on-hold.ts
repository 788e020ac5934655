import { toRandomlyNamedFile } from '../formats/audio-files'
import type { ApiTransport, RequestOptions } from '../http/transport'
import { uploadWithStallTimeout } from '../http/upload-with-stall-timeout'
import { createRequestBuilders, type Id } from './route'

/** An audio file in the library of a PBX. */
export interface AudioTrack {
  id: number
  /** A track without a uuid can't be played or deleted. */
  uuid?: string | null
  name: string
  mp3_file_name: string
  /** A signed URL that expires. Fetch the track again before each playback. */
  file_url?: string | null
}

export interface Playlist {
  id: number
  uuid?: string
  name: string
  /** `list`: tracks of the library. `stream`: an audio stream at `url`. */
  type: 'list' | 'stream'
  /** The address of a stream, possibly without `https://`. */
  url?: string | null
  /** Above 0 for playlists of the service, which all PBXs can use but not change. */
  system?: number
  active?: boolean
  is_default: boolean
  track_count?: number | null
  /** The tracks in playing order. Missing in lists of playlists. */
  audio_tracks?: AudioTrack[]
  created_at?: string
  updated_at?: string
}

export interface MusicOnHoldRoutes {
  'GET /app/v1/pbxes/{pbxId}/playlists/': { response: Playlist[] }
  'POST /app/v1/pbxes/{pbxId}/playlists/': {
    body: { name: string; type: 'list'; pbx_id: number }
    response: Playlist
  }
  'POST /app/v1/pbxes/{pbxId}/playlists/default/': { body: { playlist_id: number } }
  'GET /app/v1/playlists/{id}/': { response: Playlist }
  'PATCH /app/v1/playlists/{id}/': {
    body: { name?: string; type?: 'list' | 'stream'; url?: string }
    response: Playlist
  }
  'DELETE /app/v1/playlists/{id}/': unknown
  'POST /app/v1/playlists/{id}/audio-tracks/': { body: { audio_track_id: number } }
  'DELETE /app/v1/playlists/{id}/audio-tracks/{trackId}/': unknown
  'GET /app/v1/pbxes/{pbxId}/audio-tracks/': { response: AudioTrack[] }
  'POST /app/v1/pbxes/{pbxId}/audio-tracks/': { body: FormData; response: AudioTrack }
  'GET /app/v1/pbxes/{pbxId}/audio-tracks/{uuid}/': { response: AudioTrack }
  'DELETE /app/v1/pbxes/{pbxId}/audio-tracks/{uuid}/': unknown
}

export function createHoldMusicApi(transport: ApiTransport) {
  const { call, list, remove, save, send } = createRequestBuilders<MusicOnHoldRoutes>(transport)
  return {
    getPlaylists: list('GET /app/v1/pbxes/{pbxId}/playlists/'),
    getPlaylist: call('GET /app/v1/playlists/{id}/'),
    createPlaylist: (pbxId: number, name: string, options?: RequestOptions) =>
      send('POST /app/v1/pbxes/{pbxId}/playlists/')(pbxId, { name, type: 'list', pbx_id: pbxId }, options),
    updatePlaylist: save('PATCH /app/v1/playlists/{id}/'),
    deletePlaylist: remove('DELETE /app/v1/playlists/{id}/'),
    setDefaultPlaylist: (pbxId: number, id: number, options?: RequestOptions) =>
      send('POST /app/v1/pbxes/{pbxId}/playlists/default/')(pbxId, { playlist_id: id }, options),
    getAudioTracks: list('GET /app/v1/pbxes/{pbxId}/audio-tracks/'),
    getAudioTrack: call('GET /app/v1/pbxes/{pbxId}/audio-tracks/{uuid}/'),
    createAudioTrack: (
      pbxId: number,
      { name, file }: { name: string; file: File },
      options?: RequestOptions,
    ) =>
      uploadWithStallTimeout(options, uploadOptions => {
        const form = new FormData()
        form.append('pbx_id', String(pbxId))
        form.append('name', name)
        form.append('file', toRandomlyNamedFile(file))
        return send('POST /app/v1/pbxes/{pbxId}/audio-tracks/')(pbxId, form, uploadOptions)
      }),
    deleteAudioTrack: remove('DELETE /app/v1/pbxes/{pbxId}/audio-tracks/{uuid}/'),
    addTrack: (playlistId: Id, trackId: number, options?: RequestOptions) =>
      send('POST /app/v1/playlists/{id}/audio-tracks/')(playlistId, { audio_track_id: trackId }, options),
    removeTrack: remove('DELETE /app/v1/playlists/{id}/audio-tracks/{trackId}/'),
  }
}
