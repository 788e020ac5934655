import { asListOf, asObject, asText } from '@/core/storage/stored-shapes'
import type { CallContact, ExternalIdentifier } from '../../../bridge/calls'

/** It comes from practice software of all kinds. What cannot be shown must not keep the call from being answered. */
const asContacts = asListOf(
  asObject<CallContact>(
    {},
    {
      full_name: asText,
      given_name: asText,
      preferred_name: asText,
      sources: asListOf(asObject<{ id: number }>({})),
      external_identifiers: asListOf(asObject<ExternalIdentifier>({}, { contact_status: asText })),
      name: asObject<NonNullable<CallContact['name']>>(
        {},
        { full: asText, first: asText, preferred: asText },
      ),
    },
  ),
)

/** The PBX tells a caller's contact in one form or two; which of them counts depends on its features. */
export function getContactRecord(
  contacts: readonly CallContact[] | undefined,
  prefersVersion2: boolean,
): CallContact | undefined {
  // The call counts, whatever stands here.
  return asContacts(contacts)?.find(contact => (contact.version === 2) === prefersVersion2)
}

export function getContactFullName(contact: CallContact | undefined): string | undefined {
  return contact?.version === 2 ? contact.full_name : contact?.name?.full
}
