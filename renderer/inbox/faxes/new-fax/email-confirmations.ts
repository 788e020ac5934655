import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredAtom } from '@/core/storage/stored-atom'
import {
  createStoredListParser,
  createStoredObjectParser,
  parseStoredBoolean,
  parseStoredString,
} from '@/core/storage/stored-value-parsers'

interface EmailConfirmations {
  enabled: boolean
  emails: string[]
}

/** Email addresses that receive a confirmation after a fax was sent. They are stored for the next fax. */
export const faxEmailConfirmationsAtom = createStoredAtom<EmailConfirmations>(
  StorageKey.FaxEmailConfirmations,
  { enabled: false, emails: [] },
  createStoredObjectParser<EmailConfirmations>({
    enabled: parseStoredBoolean,
    emails: createStoredListParser(parseStoredString),
  }),
)
