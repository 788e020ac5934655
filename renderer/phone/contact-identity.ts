// What a caller's contact record says about the person, in either of its two forms. Nothing stands for whatever the
// record doesn't tell.
import type { ExternalIdField } from '@/ui/branding/partner-brandings'
import type { CallContact, ExternalIdentifier } from '../../bridge/calls'

type IdentifierField = ExternalIdField | 'patient_display_id'

export function isV2Contact(contact: CallContact): boolean {
  return contact.version === 2
}

/** How the practice software that counts first knows the person. */
export function getPrimaryExternalIdentifier(contact: CallContact): ExternalIdentifier | undefined {
  const sourceId = isV2Contact(contact) ? contact.sources?.[0]?.id : undefined
  if (sourceId === undefined) return undefined
  return contact.external_identifiers?.find(identifier => identifier.source_fk_id === sourceId)
}

/** `searchesAll`: any other practice software will do as well. */
export function getExternalIdentifierValue(
  contact: CallContact,
  field: IdentifierField = 'external_id_value',
  searchesAll = false,
): string | undefined {
  const others = searchesAll && isV2Contact(contact) ? (contact.external_identifiers ?? []) : []
  const holders = [getPrimaryExternalIdentifier(contact), ...others, contact]
  return holders.map(holder => toText(holder?.[field])).find(Boolean)
}

/** The number under which practice software finds the person. */
export function getContactExternalId(contact: CallContact, field?: IdentifierField): string | undefined {
  const ownId = isV2Contact(contact) ? undefined : contact.contact_external_id
  return getExternalIdentifierValue(contact, field, true) || ownId || undefined
}

export function getPatientDisplayId(contact: CallContact): string | undefined {
  return getPrimaryExternalIdentifier(contact)?.patient_display_id || undefined
}

/** The number by which the staff know the patient, or else the one by which their software does. */
export function getPatientIdentifier(contact: CallContact, field?: IdentifierField): string | undefined {
  return (
    getExternalIdentifierValue(contact, 'patient_display_id', true) ||
    getExternalIdentifierValue(contact, field, true) ||
    contact.contact_external_id ||
    undefined
  )
}

/** `ACTIVE` reads Active. */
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
