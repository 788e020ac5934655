import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'
import { asFlag, asListOf, asObject, asText } from '@/core/storage/stored-shapes'

interface EmailConfirmations {
  enabled: boolean
  emails: string[]
}

/** Who is told by mail that a fax has gone out. Kept for the next one. */
export const emailConfirmationsAtom = storedAtom<EmailConfirmations>(
  StorageKey.FaxEmailConfirmations,
  { enabled: false, emails: [] },
  asObject<EmailConfirmations>({ enabled: asFlag, emails: asListOf(asText) }),
)
