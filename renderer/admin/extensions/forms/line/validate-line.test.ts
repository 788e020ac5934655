import { expect, it } from 'vitest'
import { appI18n } from '@/core/texts/app-i18n'
import { type LineFormValues, toLineFormValues } from './line-values'
import { validateOtherLineFields } from './validate-line'

const LINE = toLineFormValues(undefined, {
  number: '101',
  pin: '4711',
  profileId: 5,
  callerId: '2025550101',
  timeZone: 'America/New_York',
  areaCode: '212',
})
const CALLER_IDS = [{ value: '2025550101', content: 'Main number' }]
const WITH_EMAILS = { send_email_notifications: true }

it.each<[string, Partial<LineFormValues>, string[]]>([
  ['nothing in a complete line', {}, []],
  ['a missing find-me number', { findme_mode: '1' }, ['findme_cellphone']],
  ['no missing find-me number if all phones ring', { findme_mode: '2' }, []],
  ['a find-me number without digits', { findme_cellphone: 'my phone' }, ['findme_cellphone']],
  ['missing email addresses', WITH_EMAILS, ['message_email_address', 'message_email_address']],
  [
    'a space between email addresses',
    { ...WITH_EMAILS, message_email_address: 'a@b.de, c@d.de' },
    ['message_email_address'],
  ],
  ['nothing in a mailbox that is off', { ...WITH_EMAILS, voicemail_enabled: false }, []],
  ['a missing forwarding number', { outbound_extension: true }, ['forwarding_number']],
  ['a blocked area code', { outbound_local_area_code: '911' }, ['outbound_local_area_code']],
  ['a missing caller ID', { outbound_external_callerid: '' }, ['outbound_external_callerid']],
])('reports %s', (_what, values, fields) => {
  const errors = validateOtherLineFields(appI18n.t, { ...LINE, ...values }, CALLER_IDS)
  expect(errors.flatMap(error => (error ? [error.field] : []))).toEqual(fields)
})
