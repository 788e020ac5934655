import { useUserSession } from '@/core/session/use-user-session'
import { PlaylistsList } from './list/playlists-list'

/** Lists the playlists that callers hear on hold. */
export function PlaylistsPage() {
  const pbxId = useUserSession(session => session.pbxId)
  return pbxId !== undefined && <PlaylistsList pbxId={pbxId} />
}
