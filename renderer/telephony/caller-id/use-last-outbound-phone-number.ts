import { useAtom } from 'jotai'
import { RESET } from 'jotai/utils'
import { isNotFoundError } from '@/core/cache/failures'
import { usePhoneNumber } from '@/core/records/phone-numbers'
import type { PhoneNumber } from '@/core/service/phone-numbers'
import { useUserSession } from '@/core/session/use-user-session'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredAtom } from '@/core/storage/stored-atom'
import {
  createStoredObjectParser,
  parseStoredNumber,
  parseStoredString,
} from '@/core/storage/stored-value-parsers'

interface CallerId extends Pick<PhoneNumber, 'id' | 'name' | 'number'> {
  /** Older versions didn't store it. */
  pbx_id?: number | undefined
}

/** The caller ID that the user last selected on any PBX. `useLastOutboundPhoneNumber` ignores that of another PBX. */
export const storedCallerIdAtom = createStoredAtom<CallerId | null>(
  StorageKey.LastUsedOutboundPhoneNumber,
  null,
  createStoredObjectParser<CallerId>({ id: parseStoredNumber, number: parseStoredString }),
)

/**
 * Returns the caller ID that the user last selected; null while it isn't known, and if it belongs to another PBX. A
 * component may only select one automatically if `isUnselected` is true, to keep the user's selection.
 */
export function useLastOutboundPhoneNumber(): [
  callerId: CallerId | null,
  select: (callerId: CallerId | null) => void,
  isUnselected: boolean,
] {
  const pbxId = useUserSession(session => session.pbxId)
  const [stored, setStored] = useAtom(storedCallerIdAtom)
  const { data, error } = usePhoneNumber({ phoneNumberId: stored?.id ?? 0 })
  const record = stored ? data : undefined
  const belongsToOtherPbx = record !== undefined && record.pbx_id !== pbxId
  const isUnselected = stored === null || belongsToOtherPbx || isNotFoundError(error)
  // The stored number is used while the service is unavailable.
  const callerId = record ?? stored
  return [
    !isUnselected && callerId?.pbx_id === pbxId ? callerId : null,
    selected => setStored(selected ? { ...selected, pbx_id: pbxId } : RESET),
    isUnselected,
  ]
}
