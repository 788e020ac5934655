import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'
import { asBoolean, asListOf, asObject, asString } from '@/core/storage/stored-shapes'

interface EmailConfirmations {
  enabled: boolean
  emails: string[]
}

/** Email addresses that receive a confirmation after a fax was sent. They are stored for the next fax. */
export const faxEmailConfirmationsAtom = storedAtom<EmailConfirmations>(
  StorageKey.FaxEmailConfirmations,
  { enabled: false, emails: [] },
  asObject<EmailConfirmations>({ enabled: asBoolean, emails: asListOf(asString) }),
)
