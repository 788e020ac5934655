import type { CallContact } from '../../../shell/bridge/contract'

/** The PBX tells a caller's contact in one form or two; which of them counts depends on its features. */
export function getContactRecord(
  contacts: readonly CallContact[] | undefined,
  prefersVersion2: boolean,
): CallContact | undefined {
  return contacts?.find(contact => (contact.version === 2) === prefersVersion2)
}

export function getContactFullName(contact: CallContact | undefined): string | undefined {
  return contact?.version === 2 ? contact.full_name : contact?.name?.full
}
