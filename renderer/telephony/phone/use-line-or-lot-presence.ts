import { useAtomSlice } from '@/core/storage/atom-slice'
import type { PresenceState } from '../sip/presence'
import { presencesAtom } from './presences'

/** Returns the presence of one parking lot or extension. The component rerenders only if that changes. */
export function useLineOrLotPresence(target: string): PresenceState | undefined {
  return useAtomSlice(presencesAtom, presences => presences.get(target))
}
