import { asListOf, asObject, asString } from '@/core/storage/stored-shapes'
import type { CallContact, ExternalIdentifier } from '../../../bridge/calls'

/**
 * Removes invalid fields. The data comes from many kinds of practice software, and a field that can't be displayed must
 * not prevent the user from answering the call.
 */
const asContacts = asListOf(
  asObject<CallContact>(
    {},
    {
      full_name: asString,
      given_name: asString,
      preferred_name: asString,
      sources: asListOf(asObject<{ id: number }>({})),
      external_identifiers: asListOf(asObject<ExternalIdentifier>({}, { contact_status: asString })),
      name: asObject<NonNullable<CallContact['name']>>(
        {},
        { full: asString, first: asString, preferred: asString },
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
  return asContacts(contacts)?.find(contact => (contact.version === 2) === prefersVersion2)
}

export function getContactFullName(contact: CallContact | undefined): string | undefined {
  return contact?.version === 2 ? contact.full_name : contact?.name?.full
}
