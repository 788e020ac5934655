import type { Playlist } from '@/core/service/music-on-hold'

/** Returns the URL that a playlist streams from, or `undefined` if it has none. */
export function getPlaylistStreamUrl({ type, url }: Pick<Playlist, 'type' | 'url'>): string | undefined {
  if (type !== 'stream' || !url) return undefined
  return url.startsWith('http') ? url : `https://${url}`
}
