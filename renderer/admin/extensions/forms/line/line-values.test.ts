import { expect, it } from 'vitest'
import { getCallerIdOptions, getInitialCallerId } from './caller-id'
import {
  getAssignedProfileId,
  type LineExtensionDetails,
  type LineFormValues,
  toLineExtensionBody,
  toLineFormValues,
} from './line-values'

const NEW_LINE = toLineFormValues(undefined, {
  number: '101',
  pin: '4711',
  profileId: 5,
  callerId: '2025550101',
  timeZone: 'America/New_York',
  areaCode: '212',
})

const toChanges = (
  values: Partial<LineFormValues>,
  context: Partial<Parameters<typeof toLineExtensionBody>[1]> = {},
) => toLineExtensionBody({ ...NEW_LINE, ...values }, { current: undefined, isStaff: false, ...context })

it('starts a new line with the settings of the PBX', () => {
  expect(NEW_LINE).toMatchObject({
    voicemail_enabled: true,
    voicemail_time_zone: 'Eastern Time (US & Canada)',
    outbound_local_area_code: '212',
    call_recording: 2,
  })
})

it('selects the profile of the line or of its user, and none for a line without a user', () => {
  const profiles = [
    { id: 8, full_name: 'Lobby' },
    { id: 9, full_name: 'Anna Peeters', subject_id: 23 },
  ]
  const assigned_user = { id: 23, name: 'Anna Peeters' }
  const assigned_profile = { id: 7, name: 'Front desk' }
  const lines = [undefined, {}, { assigned_user }, { assigned_user, assigned_profile }]
  expect(lines.map(line => getAssignedProfileId(line, profiles))).toEqual([null, null, 9, 7])
})

it('keeps a stored time zone that phones have under another name', () => {
  const defaults = {
    number: '',
    pin: '',
    profileId: 5,
    callerId: '',
    timeZone: 'America/Toronto',
    areaCode: '',
  }
  const getZone = (voicemail_time_zone: string | null) =>
    toLineFormValues({ voicemail_time_zone } as LineExtensionDetails, defaults).voicemail_time_zone
  expect(getZone('America/Toronto')).toBe('America/Toronto')
  expect(getZone(null)).toBe('Eastern Time (US & Canada)')
})

it('sends the fields that belong to a switch only if it is on', () => {
  const mailbox = { send_email_notifications: true, message_email_address: 'a@b.example' }
  expect(toChanges(mailbox)).toMatchObject({
    send_email_notifications: true,
    attach_voicemail_message: false,
  })
  const withoutVoicemail = toChanges({
    ...mailbox,
    voicemail_enabled: false,
    message_email_address: 'half an addr',
  })
  expect(withoutVoicemail).toMatchObject({ send_email_notifications: false, message_email_address: null })
  expect(withoutVoicemail).not.toHaveProperty('attach_voicemail_message')
  expect(withoutVoicemail).not.toHaveProperty('delete_message_after_send')
})

it('keeps stored values, even if the form would reject them', () => {
  const stored = { message_email_address: 'front desk', forwarding_number: '(555) 010-0199' }
  const current = stored as LineExtensionDetails
  expect(toChanges(stored, { current })).toMatchObject(stored)
  expect(toChanges({ forwarding_number: '(555) 010' }, { current }).forwarding_number).toBeNull()
})

it('sends the newly selected emergency location instead of the stored one', () => {
  const current = { location: { id: 2, name: 'Front desk' } } as LineExtensionDetails
  expect(toChanges({ location_id: 3 }, { current })).toMatchObject({ location_id: 3 })
})

it('sends the fields for staff only if the user is staff', () => {
  expect(toChanges({})).not.toHaveProperty('preferred_codec')
  expect(toChanges({}, { isStaff: true })).toMatchObject({ t38_device: 0, preferred_codec: 'OPUS' })
})

it('sends numbers without separators', () => {
  expect(toChanges({ findme_cellphone: '+1 202-555-0147', forwarding_number: ' ' })).toMatchObject({
    findme_cellphone: '+12025550147',
    forwarding_number: null,
  })
})

it.each([
  ['the stored one in another format', '+1 (202) 555-0102', null, '2025550102'],
  ['that of the PBX if the stored one is gone', '+13105550199', '+12025550102', '2025550102'],
  ['the first one for a new line if the PBX has none', undefined, null, '2025550101'],
  ['none for an existing line without one', '', null, ''],
  ['none if the stored one is gone', '+13105550199', null, ''],
])('selects a caller ID: %s', (_what, stored, pbxCallerId, expected) => {
  const numbers = ['+12025550101', '+12025550102', '+442079460000'].map(number => ({ number, name: '' }))
  expect(getInitialCallerId(getCallerIdOptions(numbers, 'Number'), stored, pbxCallerId)).toBe(expected)
})
