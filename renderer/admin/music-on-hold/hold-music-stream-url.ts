import type { Playlist } from '@/core/service/music-on-hold'

/** Returns the URL of a stream, or `undefined` for a list of tracks. */
export function getHoldMusicStreamUrl({ type, url }: Pick<Playlist, 'type' | 'url'>): string | undefined {
  if (type !== 'stream' || !url) return undefined
  return url.startsWith('http') ? url : `https://${url}`
}
