import { asListOf, asObject } from '@/core/storage/stored-shapes'
import type { CallContact } from '../../../bridge/calls'

const asContacts = asListOf(asObject<CallContact>({}))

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
