import { useAtom } from 'jotai'
import type { PhoneNumber } from '@/core/service/phone-numbers'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredAtom } from '@/core/storage/stored-atom'
import { createStoredObjectParser, parseStoredNumber } from '@/core/storage/stored-value-parsers'

const lastUsedAtom = createStoredAtom<Pick<PhoneNumber, 'id'> | null>(
  StorageKey.LastUsedFaxPhoneNumber,
  null,
  createStoredObjectParser<Pick<PhoneNumber, 'id'>>({ id: parseStoredNumber }),
)

/** Returns the number that sent the last fax, if it is one of `numbers`, and a function that stores another one. */
export function useLastUsedFaxNumber(
  numbers: readonly PhoneNumber[] | undefined,
): [lastUsed: PhoneNumber | undefined, setLastUsed: (number: PhoneNumber | null) => void] {
  const [stored, setLastUsed] = useAtom(lastUsedAtom)
  return [numbers?.find(({ id }) => id === stored?.id), setLastUsed]
}
