import { useAtomSlice } from '@/core/storage/atom-slice'
import type { PresenceState } from '../sip/presence'
import { presencesAtom } from './presence-keeper'

/** Of one parking lot or extension that the user watches: only who shows it is drawn again when it changes. */
export function usePresence(target: string): PresenceState | undefined {
  return useAtomSlice(presencesAtom, presences => presences.get(target))
}
