import {
  createStoredListParser,
  createStoredObjectParser,
  parseStoredString,
} from '@/core/storage/stored-value-parsers'
import type { CallContact, PatientIdentifier } from '../../../bridge/calls'

/**
 * Returns the contacts without their invalid fields. The data comes from many kinds of practice software, and a field
 * that can't be displayed must not prevent the user from answering the call.
 */
const parseContacts = createStoredListParser(
  createStoredObjectParser<CallContact>(
    {},
    {
      full_name: parseStoredString,
      given_name: parseStoredString,
      preferred_name: parseStoredString,
      sources: createStoredListParser(createStoredObjectParser<{ id: number }>({})),
      external_identifiers: createStoredListParser(
        createStoredObjectParser<PatientIdentifier>({}, { contact_status: parseStoredString }),
      ),
      name: createStoredObjectParser<NonNullable<CallContact['name']>>(
        {},
        { full: parseStoredString, first: parseStoredString, preferred: parseStoredString },
      ),
    },
  ),
)

/**
 * Returns the caller's contact. The PBX sends it in up to two versions, and the features of the PBX determine which one
 * applies.
 */
export function getContactRecord(
  contacts: readonly CallContact[] | undefined,
  prefersVersion2: boolean,
): CallContact | undefined {
  // Invalid contacts are ignored, because the call matters more.
  return parseContacts(contacts)?.find(contact => (contact.version === 2) === prefersVersion2)
}

export function getContactFullName(contact: CallContact | undefined): string | undefined {
  return contact?.version === 2 ? contact.full_name : contact?.name?.full
}
