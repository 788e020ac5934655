import { expect, it } from 'vitest'
import type { PhoneNumberRecord } from '@/core/service/phone-numbers'
import { appI18n } from '@/core/texts/app-i18n'
import {
  addDependentPhoneNumberFields,
  NEW_PHONE_NUMBER_FORM_VALUES,
  type PhoneNumberFormValues,
  toNewPhoneNumber,
  toPhoneNumberUpdateBody,
} from './number-values'
import { validateNewPhoneNumberForm, validatePhoneNumberForm } from './validate-number'

const { t } = appI18n
const STORED_VALUES = {
  ...NEW_PHONE_NUMBER_FORM_VALUES,
  number: '+12135550100',
  name: 'Main number',
  type: 'standard',
  status: 1,
}
const ADDRESS = { e911_address: '12 Market Street', e911_city: 'London', e911_postal_code: 'SW1A 1AA' }

it.each<[what: string, values: Partial<PhoneNumberFormValues>, region: string, expectedErrors: object]>([
  ['a name of spaces', { name: ' ' }, 'US', { name: 'Name is required' }],
  [
    'a long caller ID',
    { caller_identification: 'Bright-Smile 123' },
    'US',
    { caller_identification: 'Max 15 characters' },
  ],
  [
    'a hyphen in a caller ID',
    { caller_identification: 'Bright-Smile' },
    'US',
    { caller_identification: 'Only letters, numbers, and spaces allowed' },
  ],
  [
    'digits as a caller ID',
    { caller_identification: '2025550100' },
    'US',
    { caller_identification: 'Cannot be all digits' },
  ],
  [
    'a short campaign ID',
    { campaign_id: 'c4mpa1' },
    'US',
    { campaign_id: 'Must be exactly 7 alphanumeric characters' },
  ],
  [
    'a hyphen in the source',
    { prepend_string: 'ad-1' },
    'US',
    { prepend_string: '1-6 alphanumeric characters only' },
  ],
  ['a valid number', { campaign_id: 'c4mpa1g', prepend_string: 'Radio1' }, 'US', {}],
  ['a suite without an address', { e911_address_2: 'Suite 4' }, 'US', {}],
  [
    'an address without a state',
    ADDRESS,
    'US',
    { e911_address: expect.stringContaining('State'), e911_state: 'Required' },
  ],
  ['an address without a state in Britain', ADDRESS, 'GB', {}],
  [
    'half an address in Britain',
    { e911_city: 'London' },
    'GB',
    { e911_address: expect.not.stringContaining('State'), e911_postal_code: 'Required' },
  ],
])('validates %s', (_what, values, region, expectedErrors) => {
  expect(validatePhoneNumberForm(t, { ...STORED_VALUES, ...values }, { region })).toEqual(expectedErrors)
})

it.each([
  ['', '+1', 'Phone number is required'],
  ['2015550123', '', 'Phone number must include a country code (e.g. +1 for US, +44 for UK)'],
  ['555', '+1', 'Enter a valid phone number (e.g. (201) 555-0123)'],
  ['(201) 555-0123', '+1', undefined],
  ['+1 (201) 555-0123', '+1', undefined],
  ['+44 20 7946 0123', '+1', 'Enter a valid phone number (e.g. (201) 555-0123)'],
])('validates "%s" after the prefix "%s" as a new number', (number, dialPrefix, expectedError) => {
  const errors = validateNewPhoneNumberForm(
    t,
    { ...STORED_VALUES, number },
    { dialPrefix, hasProviders: false },
  )
  expect([errors.number, errors.voice_provider]).toEqual([expectedError, undefined])
})

it('sends a new number with the entered values', () => {
  const values = { ...STORED_VALUES, name: ' Main ', campaign_id: 'c4mpa1g', extension_uuid: 'e-1' }
  expect(toNewPhoneNumber(values, '+1 (201) 555-0123', 7)).toEqual({
    pbx: 7,
    number: '+12015550123',
    name: 'Main',
    type: 'standard',
    status: 1,
    fax_extension: null,
    local_presence: 0,
    sms_enabled: false,
    sms_relay: false,
    integration: null,
    campaign_id: 'C4MPA1G',
  })
})

it('sends the current record of a number with the changed fields and those that belong to them', () => {
  const current: PhoneNumberRecord = {
    id: 1,
    pbx_id: 7,
    number: '+12135550100',
    number_for_display: '',
    name: 'Main',
    voice_provider_id: 3,
    sms_activated_at: '2026-03-02T10:00:00Z',
    sms_information: { relay: true, group_name: null },
    integration_id: 5,
    e911_information: {
      address: '1 Harbor Street',
      address_2: '',
      city: 'Dover',
      state: '',
      postal_code: '',
    },
  }
  const renamed = toPhoneNumberUpdateBody(
    current,
    addDependentPhoneNumberFields(STORED_VALUES, { name: 'Front desk' }),
  )
  expect(renamed).toMatchObject({ name: 'Front desk', voice_provider: 3, sms_relay: true, integration: 5 })
  expect(renamed).toMatchObject({ caller_identification: '', campaign_id: '' })
  expect(renamed).not.toHaveProperty('e911_city')
  // The calls go to an answering service.
  expect(renamed).not.toHaveProperty('extension_uuid')
  const routed = { ...current, extension: { uuid: 'e-1', number: '201' } }
  expect(toPhoneNumberUpdateBody(routed, { extension_uuid: null })).toMatchObject({ extension_uuid: null })

  const moved = addDependentPhoneNumberFields({ ...STORED_VALUES, ...ADDRESS }, { e911_city: 'London' })
  expect(toPhoneNumberUpdateBody(current, moved)).toMatchObject({ ...ADDRESS, e911_state: '', name: 'Main' })
  const withoutTexting = addDependentPhoneNumberFields(STORED_VALUES, { sms_enabled: false })
  expect(toPhoneNumberUpdateBody(current, withoutTexting)).toMatchObject({
    sms_relay: false,
    integration: null,
  })
})
