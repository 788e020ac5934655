import { expect, it } from 'vitest'
import { isPlayablePlaylist } from '@/core/records/playlists'
import { getPlaylistStreamUrl } from './playlist-stream-url'

it.each([
  [{ type: 'list', track_count: 0 }, false, undefined],
  [{ type: 'list', track_count: null }, true, undefined],
  [{ type: 'list', url: 'radio.example/live', track_count: 3 }, true, undefined],
  [{ type: 'stream', url: null, track_count: 0 }, true, undefined],
  [{ type: 'stream', url: 'radio.example/live' }, true, 'https://radio.example/live'],
  [{ type: 'stream', url: 'http://radio.example/live' }, true, 'http://radio.example/live'],
] as const)('finds out whether %j can be played, and its stream URL', (playlist, isPlayable, address) => {
  expect(isPlayablePlaylist(playlist)).toBe(isPlayable)
  expect(getPlaylistStreamUrl(playlist)).toBe(address)
})
