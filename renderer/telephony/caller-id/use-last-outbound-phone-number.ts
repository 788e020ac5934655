import { useQuery } from '@tanstack/react-query'
import { useAtom } from 'jotai'
import { RESET } from 'jotai/utils'
import { useEffect } from 'react'
import { AuthEventType } from '@/core/events/auth-events'
import { EmitterService } from '@/core/events/event-bus'
import { takeAnswer } from '@/core/http/take-answer'
import type { PhoneNumber } from '@/core/service/phone-numbers'
import { useApi } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-state'
import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'

type CallerId = Pick<PhoneNumber, 'id' | 'name' | 'number'>

const storedCallerIdAtom = storedAtom<CallerId | null>(StorageKey.LastUsedOutboundPhoneNumber, null)

/**
 * The number that the other side of a call sees, as the user chose it last; null for none of this PBX. While
 * `isLoading`, there may be one yet.
 */
export function useLastOutboundPhoneNumber(): [
  callerId: PhoneNumber | null,
  choose: (callerId: CallerId | null) => void,
  isLoading: boolean,
] {
  const { phoneNumbers } = useApi()
  const pbxId = useUserSession(session => session.pbxId)
  const [stored, setStored] = useAtom(storedCallerIdAtom)
  const { data, isLoading } = useQuery({
    queryKey: ['phoneNumber', stored?.id],
    queryFn: async ({ signal }) =>
      takeAnswer(await phoneNumbers.getPhoneNumber(stored?.id ?? 0, {}, { signal })),
    enabled: stored !== null,
  })
  // Whoever signs in next has numbers of their own.
  useEffect(
    () =>
      EmitterService.subscribe({
        eventType: AuthEventType.USER_LOGGED_OUT,
        callback: () => setStored(RESET),
      }),
    [setStored],
  )
  const callerId = stored !== null && data?.pbx_id === pbxId ? data : undefined
  return [callerId ?? null, choice => setStored(choice ?? RESET), isLoading]
}
