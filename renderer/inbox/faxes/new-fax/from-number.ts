import { useAtom } from 'jotai'
import type { PhoneNumber } from '@/core/service/phone-numbers'
import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'
import { asNumber, asObject } from '@/core/storage/stored-shapes'

const lastUsedAtom = storedAtom<Pick<PhoneNumber, 'id'> | null>(
  StorageKey.LastUsedFaxPhoneNumber,
  null,
  asObject<Pick<PhoneNumber, 'id'>>({ id: asNumber }),
)

/** Returns the number that sent the last fax, if it is one of `numbers`, and a function that stores another one. */
export function useLastUsedFaxNumber(
  numbers: readonly PhoneNumber[] | undefined,
): [lastUsed: PhoneNumber | undefined, remember: (number: PhoneNumber | null) => void] {
  const [stored, remember] = useAtom(lastUsedAtom)
  return [numbers?.find(({ id }) => id === stored?.id), remember]
}
