import { useUserSession } from '@/core/session/use-user-state'
import { PlaylistsList } from './list/playlists-list'

/** What callers hear while they wait. */
export function PlaylistsPage() {
  const pbxId = useUserSession(session => session.pbxId)
  return pbxId !== undefined && <PlaylistsList pbxId={pbxId} />
}
