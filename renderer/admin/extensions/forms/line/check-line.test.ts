import { expect, it } from 'vitest'
import { appI18n } from '@/core/texts/app-i18n'
import { checkLine } from './check-line'
import { type LineValues, toLineValues } from './line-values'

const LINE = toLineValues(undefined, {
  number: '101',
  pin: '4711',
  profileId: 5,
  callerId: '2025550101',
  timeZone: 'America/New_York',
  areaCode: '212',
})
const CALLER_IDS = [{ value: '2025550101', content: 'Main number' }]
const MAILS = { send_email_notifications: true }

it.each<[string, Partial<LineValues>, string[]]>([
  ['nothing', {}, []],
  ['a number to be found at', { findme_mode: '1' }, ['findme_cellphone']],
  ['nothing, where it need not be found', { findme_mode: '2' }, []],
  ['digits to be found at', { findme_cellphone: 'my phone' }, ['findme_cellphone']],
  ['somebody to write to', MAILS, ['message_email_address', 'message_email_address']],
  [
    'addresses without blanks',
    { ...MAILS, message_email_address: 'a@b.de, c@d.de' },
    ['message_email_address'],
  ],
  ['nothing of a mailbox that is off', { ...MAILS, voicemail_enabled: false }, []],
  ['a number to forward to', { outbound_extension: true }, ['forwarding_number']],
  ['another area code', { outbound_local_area_code: '911' }, ['outbound_local_area_code']],
  ['a number to show', { outbound_external_callerid: '' }, ['outbound_external_callerid']],
])('misses %s', (_what, values, fields) => {
  const faults = checkLine(appI18n.t, { ...LINE, ...values }, CALLER_IDS)
  expect(faults.flatMap(fault => (fault ? [fault.field] : []))).toEqual(fields)
})
