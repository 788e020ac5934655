import parsePhoneNumber from 'libphonenumber-js/min'
import type { NewPhoneNumber, PhoneNumberChanges, PhoneNumberRecord } from '@/core/service/phone-numbers'

/** The address to which emergency calls from the number send help. */
interface Address {
  e911_address: string
  e911_address_2: string
  e911_city: string
  e911_state: string
  e911_postal_code: string
}

/** The values of the forms for phone numbers. The fields have the names that the service uses. */
export interface PhoneNumberFormValues extends Address {
  /** The stored number, or the text that was entered for a new one. */
  number: string
  name: string
  type: string
  status: number | null
  voice_provider: number | null
  sms_provider: number | null
  caller_identification: string
  /** The id of the fax machine that sends faxes. `null` means the default of the PBX. */
  fax_extension: number | null
  extension_uuid: string | null
  prepend_string: string
  local_presence: number
  sms_enabled: boolean
  sms_relay: boolean
  integration: number | null
  campaign_id: string
}

const ADDRESS_FIELDS = [
  'e911_address',
  'e911_address_2',
  'e911_city',
  'e911_state',
  'e911_postal_code',
] as const

export const EMPTY_EMERGENCY_ADDRESS: Address = {
  e911_address: '',
  e911_address_2: '',
  e911_city: '',
  e911_state: '',
  e911_postal_code: '',
}

export const NEW_PHONE_NUMBER_FORM_VALUES: PhoneNumberFormValues = {
  number: '',
  name: '',
  type: '',
  status: null,
  voice_provider: null,
  sms_provider: null,
  caller_identification: '',
  fax_extension: null,
  extension_uuid: null,
  prepend_string: '',
  local_presence: 0,
  sms_enabled: false,
  sms_relay: false,
  integration: null,
  campaign_id: '',
  ...EMPTY_EMERGENCY_ADDRESS,
}

export function toPhoneNumberFormValues(record: PhoneNumberRecord): PhoneNumberFormValues {
  const emergencyAddress = record.e911_information
  return {
    number: record.number,
    name: record.name ?? '',
    type: record.type || 'standard',
    status: record.status?.id ?? null,
    voice_provider: record.voice_provider_id ?? null,
    sms_provider: record.sms_provider_id ?? null,
    caller_identification: record.caller_identification ?? '',
    fax_extension: record.fax_extension?.id ?? null,
    extension_uuid: record.extension?.uuid ?? null,
    prepend_string: record.prepend_string ?? '',
    local_presence: record.local_presence ?? 0,
    sms_enabled: Boolean(record.sms_activated_at),
    sms_relay: record.sms_information?.relay ?? false,
    integration: record.integration_id ?? null,
    campaign_id: record.campaign_id ?? '',
    e911_address: emergencyAddress?.address ?? '',
    e911_address_2: emergencyAddress?.address_2 ?? '',
    e911_city: emergencyAddress?.city ?? '',
    e911_state: emergencyAddress?.state ?? '',
    e911_postal_code: emergencyAddress?.postal_code ?? '',
  }
}

/** Fields that depend on each other. They are sent together. */
const TEXTING_FIELDS = ['sms_enabled', 'sms_relay', 'integration'] as const

/** Returns the changes. If a part of the address or of the texting settings changed, adds the rest of them. */
export function addDependentPhoneNumberFields(
  values: PhoneNumberFormValues,
  changes: Partial<PhoneNumberFormValues>,
): Partial<PhoneNumberFormValues> {
  const completeChanges: Partial<PhoneNumberFormValues> = { ...changes }
  for (const fields of [ADDRESS_FIELDS, TEXTING_FIELDS]) {
    if (!fields.some(field => field in changes)) continue
    Object.assign(completeChanges, Object.fromEntries(fields.map(field => [field, values[field]])))
  }
  return completeChanges
}

/** Returns the whole record, which the service requires, except an unchanged emergency address. */
export function toPhoneNumberUpdateBody(
  current: PhoneNumberRecord,
  changes: Partial<PhoneNumberFormValues>,
): PhoneNumberChanges {
  const values = { ...toPhoneNumberFormValues(current), ...changes }
  const { number: _, ...body } = omitUnselected(values)
  // Without an extension, the calls may go to an answering service, and `null` would remove it.
  if (!current.extension?.uuid && !body.extension_uuid) delete body.extension_uuid
  body.campaign_id = values.campaign_id.toUpperCase()
  const hasNewAddress = ADDRESS_FIELDS.some(field => field in changes)
  if (!hasNewAddress) for (const field of ADDRESS_FIELDS) delete body[field]
  return body
}

/** Returns the body of the request for a new number, without an extension and without empty texts. */
export function toNewPhoneNumber(
  values: PhoneNumberFormValues,
  fullNumber: string,
  pbxId: number,
): NewPhoneNumber {
  const { extension_uuid: _, ...body } = omitUnselected(values)
  const textFields = ['caller_identification', 'prepend_string', 'campaign_id', ...ADDRESS_FIELDS] as const
  for (const field of textFields) if (!values[field]) delete body[field]
  if (body.campaign_id) body.campaign_id = body.campaign_id.toUpperCase()
  return {
    ...body,
    pbx: pbxId,
    number: parsePhoneNumber(fullNumber)?.number ?? fullNumber,
    name: values.name.trim(),
  }
}

/** Removes a status and providers that are not selected, so that the service keeps its own values. */
function omitUnselected({ status, voice_provider, sms_provider, ...values }: PhoneNumberFormValues) {
  const body: PhoneNumberChanges & { number: string } = values
  if (status !== null) body.status = status
  if (voice_provider !== null) body.voice_provider = voice_provider
  if (sms_provider !== null) body.sms_provider = sms_provider
  return body
}
