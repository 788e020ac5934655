import type { EmergencyAddress, PhoneNumberChanges, PhoneNumberRecord } from '@/core/service/phone-numbers'
import { HttpError } from '../../route-table'
import type { SeedExtension } from '../../seed'
import { CARRIERS, PHONE_NUMBER_STATUSES, toPhoneNumberStatus } from './number-options'
import { createDestinationFields } from './number-seed'

type ReadField = (field: keyof PhoneNumberChanges) => unknown

const ADDRESS_FIELDS = ['address', 'address_2', 'city', 'state', 'postal_code'] as const

/** Creates the error response for one field. */
export function createFieldError(name: string, message: string): HttpError {
  return new HttpError(400, { parameters: [{ name, message }] })
}

/** Applies the sent changes to the record and returns it. Throws if one of them is invalid, and then applies none. */
export function applyNumberChanges(
  record: PhoneNumberRecord,
  read: ReadField,
  { extensions, now }: { extensions: readonly SeedExtension[]; now: number },
): PhoneNumberRecord {
  const at = new Date(now).toISOString()
  const changes: Partial<PhoneNumberRecord> = { updated_at: at }
  const applyField = (field: keyof PhoneNumberChanges, apply: (value: unknown) => void) => {
    const value = read(field)
    if (value !== undefined) apply(value)
  }
  const findExtension = (field: keyof PhoneNumberChanges, key: 'id' | 'uuid', value: unknown) => {
    if (value === null || value === '') return undefined
    const found = extensions.find(entry => entry.pbx_id === record.pbx_id && entry[key] === value)
    if (!found) throw createFieldError(field, 'There is no such extension on this PBX.')
    return found
  }
  const findProvider = (field: keyof PhoneNumberChanges, id: unknown) => {
    const found = CARRIERS.find(provider => provider.id === id)
    if (!found) throw createFieldError(field, 'Invalid provider.')
    return found
  }

  applyField('name', value => {
    if (!String(value).trim()) throw createFieldError('name', 'This field may not be blank.')
    changes.name = String(value)
  })
  applyField('type', value => (changes.type = String(value)))
  applyField('status', value => {
    if (!PHONE_NUMBER_STATUSES.some(({ id }) => id === value))
      throw createFieldError('status', 'Invalid status.')
    changes.status = toPhoneNumberStatus(value)
  })
  applyField('voice_provider', value => {
    const { id, name } = findProvider('voice_provider', value)
    Object.assign(changes, { voice_provider_id: id, voice_provider: name })
  })
  applyField('sms_provider', value => {
    const { id, name } = findProvider('sms_provider', value)
    Object.assign(changes, { sms_provider_id: id, sms_provider: name })
  })
  applyField('caller_identification', value => (changes.caller_identification = String(value)))
  applyField('fax_extension', value => {
    const machine = findExtension('fax_extension', 'id', value)
    changes.fax_extension = machine ? { id: machine.id, name: machine.name } : null
  })
  applyField('extension_uuid', value => {
    Object.assign(changes, createDestinationFields(findExtension('extension_uuid', 'uuid', value)))
  })
  applyField('prepend_string', value => (changes.prepend_string = String(value)))
  applyField('local_presence', value => (changes.local_presence = Number(value)))
  applyField(
    'sms_enabled',
    value => (changes.sms_activated_at = value ? (record.sms_activated_at ?? at) : null),
  )
  applyField('sms_relay', value => {
    changes.sms_information = { relay: value === true, group_name: null }
  })
  applyField('integration', value => (changes.integration_id = typeof value === 'number' ? value : null))
  applyField('campaign_id', value => (changes.campaign_id = String(value) || null))
  Object.assign(changes, readAddress(record, read, at))
  return Object.assign(record, changes)
}

function readAddress(record: PhoneNumberRecord, read: ReadField, at: string): Partial<PhoneNumberRecord> {
  const sent = ADDRESS_FIELDS.filter(field => read(`e911_${field}`) !== undefined)
  if (sent.length === 0) return {}
  const known: EmergencyAddress = { address: '', address_2: '', city: '', state: '', postal_code: '' }
  const e911_information = {
    ...known,
    ...record.e911_information,
    ...Object.fromEntries(sent.map(field => [field, String(read(`e911_${field}`))])),
  }
  return { e911_information, e911_registered_at: e911_information.address ? at : null }
}
