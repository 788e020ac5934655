import { useUserSession } from '@/core/session/use-user-session'
import { SoundClipsList } from './list/sound-clips-list'

/** Lists the greetings and announcements of the PBX. */
export function SoundClipsPage() {
  const pbxId = useUserSession(session => session.pbxId)
  return pbxId !== undefined && <SoundClipsList pbxId={pbxId} />
}
