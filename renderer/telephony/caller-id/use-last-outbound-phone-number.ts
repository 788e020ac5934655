import { useAtom } from 'jotai'
import { RESET } from 'jotai/utils'
import type { PhoneNumber } from '@/core/service/phone-numbers'
import { usePhoneNumber } from '@/core/session/phone-numbers'
import { useUserSession } from '@/core/session/use-user-state'
import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'

type CallerId = Pick<PhoneNumber, 'id' | 'name' | 'number'>

/** Also one of another PBX, which counts as none. */
export const storedCallerIdAtom = storedAtom<CallerId | null>(StorageKey.LastUsedOutboundPhoneNumber, null)

/**
 * The number that the other side of a call sees, as the user chose it last on this PBX; null while it isn't
 * known. Only when `isUnchosen` may a screen pick one by itself: it would replace the choice for good.
 */
export function useLastOutboundPhoneNumber(): [
  callerId: PhoneNumber | null,
  choose: (callerId: CallerId | null) => void,
  isUnchosen: boolean,
] {
  const pbxId = useUserSession(session => session.pbxId)
  const [stored, setStored] = useAtom(storedCallerIdAtom)
  const { data } = usePhoneNumber({ phoneNumberId: stored?.id ?? 0 })
  const chosen = stored ? data : undefined
  const isForeign = chosen !== undefined && chosen.pbx_id !== pbxId
  return [
    chosen && !isForeign ? chosen : null,
    choice => setStored(choice ?? RESET),
    stored === null || isForeign,
  ]
}
