import type { PhoneNumberRecord } from '@/core/service/phone-numbers'
import {
  CLINICS_PBX_ID,
  DENTAL_PBX_ID,
  HARBOR_NORTH_PBX_ID,
  HARBOR_PBX_ID,
  HOTEL_PBX_ID,
  ORTHODONTICS_PBX_ID,
  type Seed,
  type SeedExtension,
} from '../../seed'
import { MESSAGE_GROUP_NUMBER_INDEX_STEP } from '../texts/groups'
import { CARRIERS, getStatusByName } from './number-options'

const NUMBERS_OF_CLINICS = 3200
const ASSIGNED_AT = '2026-01-12T09:30:00Z'

const TELNYX = 'Telnyx'

const TEXT_FIELDS = {
  sms_activated_at: ASSIGNED_AT,
  campaign_id: 'C4MPA1G',
  is_campaign_registered: true,
}

export function createSeedPhoneNumbers({ pbxes, extensions }: Seed): PhoneNumberRecord[] {
  const owners = new Map(
    pbxes.map(({ id, name }) => [
      id,
      { name, active: true, server_group: { name: 'West 2', host: 'west-2.pbx.vantri.example' } },
    ]),
  )
  const lineOf = (pbxId: number, number: string) =>
    extensions.find(entry => entry.pbx_id === pbxId && entry.number === number)
  const createNumber = (
    id: number,
    pbx_id: number,
    name: string,
    number: string,
    number_for_display: string,
    rest: Partial<PhoneNumberRecord> = {},
  ): PhoneNumberRecord => ({
    ...createPhoneNumberRecord(id, number),
    pbx_id,
    pbx: owners.get(pbx_id) ?? null,
    name,
    number_for_display,
    ...rest,
  })

  const desks = extensions.filter(({ pbx_id, type }) => pbx_id === CLINICS_PBX_ID && type === 'ExtensionLine')

  return [
    createNumber(1, DENTAL_PBX_ID, 'Main number', '+12025550101', '(202) 555-0101', {
      ...createDestinationFields(lineOf(DENTAL_PBX_ID, '1004')),
      ...TEXT_FIELDS,
      ...createAddressFields('12 Market Street', 'Washington', 'DC', '20004'),
      caller_identification: 'Bright Smile',
    }),
    createNumber(2, DENTAL_PBX_ID, 'Emergencies', '+12025550102', '(202) 555-0102', {
      ...TEXT_FIELDS,
      call_endpoint: 'Answering service',
      prepend_string: 'ER',
    }),
    createNumber(3, ORTHODONTICS_PBX_ID, 'Main number', '+12025550111', '(202) 555-0111', TEXT_FIELDS),
    createNumber(4, HOTEL_PBX_ID, 'Reception', '+442079460958', '020 7946 0958', { country_code: 'GB' }),
    createNumber(5, HARBOR_PBX_ID, 'Switchboard', '+12065550120', '(206) 555-0120'),
    createNumber(6, HARBOR_NORTH_PBX_ID, 'Admissions', '+12065550130', '(206) 555-0130'),
    createNumber(7, HARBOR_NORTH_PBX_ID, '', '+12065550131', '(206) 555-0131'),
    ...Array.from({ length: NUMBERS_OF_CLINICS }, (_, index) => {
      const digits = String(index).padStart(4, '0')
      // Some numbers have no name.
      const name = index % 4 === 3 ? '' : `Clinic ${index + 1}`
      return createNumber(101 + index, CLINICS_PBX_ID, name, `+1213555${digits}`, `(213) 555-${digits}`, {
        ...createDestinationFields(desks[index % desks.length]),
        ...(index % 12 === 4 && { status: getStatusByName('Porting') }),
        ...(index % 5 === 0 && createAddressFields(`${index + 1} Lake Avenue`, 'Los Angeles', 'CA', '90012')),
        ...(index % 3 === 0 && createCarrierFields(TELNYX, `number-${index}`)),
        ...(index % MESSAGE_GROUP_NUMBER_INDEX_STEP === 0 && TEXT_FIELDS),
        ...(index % 40 === 6 && { sms_activated_at: ASSIGNED_AT }),
      })
    }),
  ]
}

/** Returns the record of a new number. */
export function createPhoneNumberRecord(id: number, number: string): PhoneNumberRecord {
  return {
    id,
    pbx_id: 0,
    name: '',
    number,
    number_for_display: number,
    type: 'standard',
    status: getStatusByName('Active'),
    country_code: 'US',
    toll_free: /^\+18(00|33|44|55|66|77|88)/.test(number),
    ...createCarrierFields('Bandwidth', null),
    sms_provider: 'Unassigned',
    sms_provider_id: CARRIERS.find(({ name }) => name === 'Unassigned')?.id ?? null,
    sms_provider_remote_id: null,
    caller_identification: '',
    extension: null,
    call_endpoint: null,
    fax_extension: null,
    prepend_string: '',
    local_presence: 0,
    sms_activated_at: null,
    sms_information: { relay: false, group_name: null },
    integration_id: null,
    campaign_id: null,
    is_campaign_registered: false,
    e911_information: { address: '', address_2: '', city: '', state: '', postal_code: '' },
    e911_registered_at: null,
    hepic_url: null,
    created_at: ASSIGNED_AT,
    updated_at: ASSIGNED_AT,
    deleted_at: null,
  }
}

/** Returns the fields that route the calls of a number to an extension. */
export function createDestinationFields(extension: SeedExtension | undefined) {
  return {
    extension: extension ? { uuid: extension.uuid, number: extension.number } : null,
    call_endpoint: extension?.number ?? null,
  }
}

function createCarrierFields(name: string, remoteId: string | null) {
  const id = CARRIERS.find(provider => provider.name === name)?.id ?? null
  return { voice_provider: name, voice_provider_id: id, voice_provider_remote_id: remoteId }
}

function createAddressFields(address: string, city: string, state: string, postal_code: string) {
  return {
    e911_information: { address, address_2: '', city, state, postal_code },
    e911_registered_at: ASSIGNED_AT,
  }
}
