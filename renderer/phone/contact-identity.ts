// Reads the contact record of a caller, which has an older and a newer version. Missing values are `undefined`.
import type { ContactPatientIdProperty } from '@/ui/branding/partner-brandings'
import type { CallContact, PatientIdentifier } from '../../bridge/calls'

type IdentifierField = ContactPatientIdProperty | 'patient_display_id'

export function isV2Contact(contact: CallContact): boolean {
  return contact.version === 2
}

/** Returns the identifiers that the contact's first source, such as practice software, has assigned to the person. */
export function getPrimaryExternalIdentifier(contact: CallContact): PatientIdentifier | undefined {
  const sourceId = isV2Contact(contact) ? contact.sources?.[0]?.id : undefined
  if (sourceId === undefined) return undefined
  return contact.external_identifiers?.find(identifier => identifier.source_fk_id === sourceId)
}

/**
 * Returns an identifier from the contact's first source. With `searchesAll`, the other sources are searched too. If
 * none has it, returns the contact's own field, which older versions of contacts use.
 */
export function getExternalIdentifierValue(
  contact: CallContact,
  field: IdentifierField = 'external_id_value',
  searchesAll = false,
): string | undefined {
  const others = searchesAll && isV2Contact(contact) ? (contact.external_identifiers ?? []) : []
  const records = [getPrimaryExternalIdentifier(contact), ...others, contact]
  return records.map(record => toText(record?.[field])).find(Boolean)
}

/** Returns the ID of the person in the practice software. */
export function getContactExternalId(contact: CallContact, field?: IdentifierField): string | undefined {
  const ownId = isV2Contact(contact) ? undefined : contact.contact_external_id
  return getExternalIdentifierValue(contact, field, true) || ownId || undefined
}

export function getPatientDisplayId(contact: CallContact): string | undefined {
  return getPrimaryExternalIdentifier(contact)?.patient_display_id || undefined
}

/** Returns the patient ID that the staff see, or else the internal ID of the practice software. */
export function getPatientIdentifier(contact: CallContact, field?: IdentifierField): string | undefined {
  return (
    getExternalIdentifierValue(contact, 'patient_display_id', true) ||
    getExternalIdentifierValue(contact, field, true) ||
    contact.contact_external_id ||
    undefined
  )
}

/** Returns the person's status in the practice software, such as "Active" for `ACTIVE`. */
export function getContactStatusLabel(contact: CallContact): string | undefined {
  const status = getPrimaryExternalIdentifier(contact)?.contact_status
  return status ? status.charAt(0).toLocaleUpperCase() + status.slice(1).toLocaleLowerCase() : undefined
}

export function getContactFirstName(contact: CallContact | undefined): string | undefined {
  if (!contact) return undefined
  const { preferred_name, given_name, full_name, name } = contact
  const names = isV2Contact(contact)
    ? [preferred_name, given_name, full_name]
    : [name?.preferred, name?.first, name?.full]
  return names.find(Boolean)
}

function toText(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value) : ''
}
