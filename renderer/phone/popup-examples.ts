// Example calls and texts for previewing the popup. All people are fictional.
import type { CallContact, PhoneCall } from '../../bridge/calls'
import type { QueuedText } from '../../bridge/queued-text'

const MINUTE_MS = 60_000
const DAY_MS = 24 * 60 * MINUTE_MS

const getTimestamp = (ms: number) => new Date(Date.now() + ms).toISOString()

type Appointment = [days: number, status: 'confirmed' | 'pending' | 'completed']

function listAppointments(appointments: Appointment[]) {
  return Object.fromEntries(
    appointments.map(([days, status], index) => {
      const start = days * DAY_MS
      const times = { start_time: getTimestamp(start), end_time: getTimestamp(start + 30 * MINUTE_MS) }
      return [`${index + 1}`, { ...times, status }]
    }),
  )
}

const SOURCE = { id: 1, source: 'vantri' }

const jordan: CallContact = {
  version: 2,
  phone_number: '+15555550142',
  phone_number_type: 'mobile',
  contact_external_id: '48213',
  given_name: 'Jordan',
  family_name: 'Whitfield',
  full_name: 'Jordan Whitfield',
  preferred_name: 'Jo',
  date_of_birth: '1987-04-16',
  sources: [SOURCE],
  external_identifiers: [
    { source_fk_id: 1, contact_status: 'ACTIVE', external_id_value: '48213', patient_display_id: 'P-1042' },
  ],
  default_location: 'Main Street Office',
  integration_data: {
    insurance: { '1': { insurance_name: 'Harborview Dental Plan' } },
    balance: { '1': { balance: 125.5 } },
    appointment: listAppointments([
      [7, 'confirmed'],
      [30, 'confirmed'],
      [60, 'pending'],
      [-90, 'completed'],
    ]),
  },
}

const maya: CallContact = {
  version: 2,
  phone_number: '+15555550187',
  phone_number_type: 'home',
  contact_external_id: '50977',
  given_name: 'Maya',
  family_name: 'Castellan',
  full_name: 'Maya Castellan',
  preferred_name: 'Maya',
  date_of_birth: '1994-11-02',
  sources: [SOURCE],
  external_identifiers: [{ source_fk_id: 1, contact_status: 'ACTIVE', external_id_value: '50977' }],
  default_location: 'Riverside Office',
  integration_data: {
    insurance: { '1': { insurance_name: 'Northfield Mutual' } },
    balance: { '1': { balance: 0 } },
    appointment: listAppointments([
      [14, 'confirmed'],
      [45, 'pending'],
      [90, 'pending'],
      [-120, 'completed'],
    ]),
  },
}

const inbound = { direction: 'inbound', isOnHold: false, isMuted: false, isExample: true } as const

export const POPUP_EXAMPLE_CALLS: PhoneCall[] = [
  {
    ...inbound,
    callUuid: 'example-call-1',
    status: 'CONNECTED',
    callSource: 'deskphone',
    number: jordan.phone_number,
    name: 'Jordan Whitfield',
    startTime: new Date(Date.now() - 2 * MINUTE_MS),
    answeredAt: new Date(Date.now() - 2 * MINUTE_MS),
    destinationNumber: '+15555550100',
    extensionNumber: '101',
    extensionName: 'Front Desk',
    contactInfo: jordan,
  },
  {
    ...inbound,
    callUuid: 'example-call-2',
    status: 'RINGING',
    callSource: 'softphone',
    number: maya.phone_number,
    name: 'Maya Castellan',
    startTime: new Date(Date.now() - MINUTE_MS / 4),
    destinationNumber: '+15555550100',
    extensionName: 'Scheduling',
    contactInfo: maya,
  },
]

type Thread = Pick<QueuedText, 'id' | 'message_group_id' | 'name' | 'unread_message_count'>

function createText(thread: Thread, minutesAgo: number, body: string): QueuedText {
  const sentAt = getTimestamp(-minutesAgo * MINUTE_MS)
  // Real messages never have negative IDs.
  const messageId = -thread.id
  const message = { id: messageId, pbx_id: 1, message_thread_id: thread.id, files: [] }
  return {
    ...thread,
    _id: String(messageId),
    isExample: true,
    type: 'message',
    external_phone_number: `+1555555012${thread.id}`,
    latest_message: { ...message, body, direction: 'inbound', created_at: sentAt },
    created_at: getTimestamp(-30 * DAY_MS),
    updated_at: sentAt,
  }
}

export const POPUP_EXAMPLE_MESSAGES: QueuedText[] = [
  createText(
    { id: 1, message_group_id: 1, name: 'Priya Lindqvist', unread_message_count: 2 },
    21,
    'Hi! Could I move my cleaning on Thursday to the afternoon?',
  ),
  createText(
    { id: 2, message_group_id: 1, name: 'Theo Marchetti', unread_message_count: 1 },
    45,
    'Running ten minutes late, see you soon.',
  ),
  createText(
    { id: 3, message_group_id: 2, name: 'Renee Oakes', unread_message_count: 3 },
    120,
    'Thanks for the forms. Do I bring them along or send them back?',
  ),
]
