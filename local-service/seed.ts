// Who and what the local service knows when it starts. Everybody signs in with the same password.
import type { SecureFaxBody } from '@/core/service/auth'
import type { Extension } from '@/core/service/extensions'
import type { FaxRecord } from '@/core/service/faxes'
import type { UserMessageGroup } from '@/core/service/messaging'
import type { Pbx } from '@/core/service/pbxes'
import type { PhoneNumber } from '@/core/service/phone-numbers'
import type { SystemSettings } from '@/core/service/system-settings'
import type { GatewayAgentStatus } from '@/core/service/user-agents'
import type { UserRoles } from '@/core/service/users'
import type { VoipProfile, VoipProfileType } from '@/core/service/voip-profiles'
import { createScannedFax } from './documents/scanned-fax'

export interface Person extends UserRoles {
  id: number
  uuid: string
  username: string
  password: string
  first_name: string
  last_name: string
  email: string
  /** The PBXs that the person may reach. */
  pbx_ids: number[]
}

interface OfPbx {
  id: number
  pbx_id: number
}

/** A line, ring group or queue; `user_id` tells whose line it is. */
export interface SeedExtension extends Extension, OfPbx {
  user_id: number | null
  /** Of the softphones that register for it, under its uuid. */
  sip_password: string
}

export interface SeedSecureFax
  extends Pick<SecureFaxBody, 'from_number' | 'to_number' | 'received_at' | 'downloads_remaining'> {
  token: string
  /** `valid`, or why the link no longer leads anywhere. */
  status: string
  password: string
  attempts_remaining: number
  /** Its name in the storage. */
  file: string
}

export interface Seed {
  pbxes: Pbx[]
  people: Person[]
  extensions: SeedExtension[]
  parkingLots: (OfPbx & { number: string })[]
  /** What the administrators let agents be, besides in and out of the queues. */
  agentStatuses: (GatewayAgentStatus & { id: string; pbx_id: number })[]
  phoneNumbers: PhoneNumber[]
  messageGroups: (UserMessageGroup & OfPbx)[]
  faxes: (FaxRecord & OfPbx)[]
  /** Received faxes that were handed on as links. */
  secureFaxes: SeedSecureFax[]
  /** What the file storage holds, by name. */
  files: Record<string, Buffer>
  /** Where a PBX has none, it lies in New York. */
  systemSettings: (SystemSettings & { pbx_id: number })[]
  voipProfiles: (VoipProfile & OfPbx & { subject_type: VoipProfileType })[]
}

const PASSWORD = 'open-sesame'

const DENTAL = 7
const ORTHODONTICS = 8
const HOTEL = 9
const FIRST_BRANCH = 101

const ADMINISTRATOR = { name: 'admin', type: 'Administrator' }
const INTERNAL_ADMINISTRATOR = { name: 'vantri', type: 'Internal Administrator' }
const PORTAL_USER = { name: 'user', type: 'Portal Limited' }

export function createSeed(): Seed {
  const branches = Array.from({ length: 3000 }, (_, index) => FIRST_BRANCH + index)
  return {
    pbxes: [
      pbx(DENTAL, 'Bright Smile Dental'),
      pbx(ORTHODONTICS, 'Müller Orthodontics', { partner: { key: 'halvoro', deep_link_pattern: null } }),
      pbx(HOTEL, 'Hotel Seeblick', { industry_type: 'hospitality', company_country: 'GB' }),
      ...branches.map((id, index) => pbx(id, nameBranch(index + 1))),
    ],
    people: [
      person(1, 'anna', 'Anna', 'Peeters', [DENTAL], { roles: [ADMINISTRATOR] }),
      person(2, 'jose', 'José', 'Núñez', [DENTAL, ORTHODONTICS]),
      person(3, 'mia', 'Mia', 'Hart', [DENTAL]),
      person(4, 'otto', 'Otto', 'Brandt', [HOTEL], { roles: [ADMINISTRATOR] }),
      person(5, 'nobody', 'Nora', 'Body', []),
      person(6, 'sixteen', 'Sina', 'Teen', branches.slice(0, 16)),
      person(7, 'thousands', 'Theo', 'Sands', branches, { roles: [INTERNAL_ADMINISTRATOR], is_staff: true }),
    ],
    extensions: [
      { ...line(1001, DENTAL, '1001', 'Anna Peeters', 1), voicemail_status: { unread_count: 4 } },
      line(1002, DENTAL, '1002', 'José Núñez', 2),
      line(1003, DENTAL, '1003', 'Mia Hart', 3),
      line(1004, DENTAL, '1004', 'Front desk', null),
      { ...line(1005, DENTAL, '200', 'Everyone', null), type: 'ExtensionRingGroup' },
      { ...line(1006, DENTAL, '300', 'Appointments', null), type: 'ExtensionCallQueue' },
      { ...line(1011, DENTAL, '400', 'Staff meeting', null), type: 'ExtensionConferenceRoom' },
      { ...line(1007, ORTHODONTICS, '101', 'Reception', 2), voicemail_status: { unread_count: 12 } },
      line(1008, ORTHODONTICS, '102', 'Dr. Müller', null),
      line(1009, HOTEL, '0', 'Reception', 4),
      line(1010, HOTEL, '12', 'Room 12', null),
      ...branches.map((id, index) => line(2001 + index, id, '101', 'Front desk', index < 16 ? 6 : 7)),
    ],
    parkingLots: [
      { id: 1, pbx_id: DENTAL, number: '5901' },
      { id: 2, pbx_id: DENTAL, number: '5902' },
    ],
    agentStatuses: [
      { id: toUuid('d', 1), pbx_id: DENTAL, name: 'Lunch', availability: 'Away' },
      { id: toUuid('d', 2), pbx_id: DENTAL, name: 'Paperwork', availability: 'Online' },
    ],
    phoneNumbers: [
      phoneNumber(1, DENTAL, 'Main number', '+12025550101', '(202) 555-0101'),
      phoneNumber(2, DENTAL, 'Emergencies', '+12025550102', '(202) 555-0102'),
      phoneNumber(3, ORTHODONTICS, 'Main number', '+12025550111', '(202) 555-0111'),
      phoneNumber(4, HOTEL, 'Reception', '+442079460958', '020 7946 0958'),
    ],
    messageGroups: [
      messageGroup(1, DENTAL, 'Front desk', '+12025550101', '(202) 555-0101', 2),
      messageGroup(2, DENTAL, 'Reminders', '+12025550102', '(202) 555-0102', 1),
      messageGroup(3, ORTHODONTICS, 'Reception', '+12025550111', '(202) 555-0111', 0),
    ],
    faxes: [
      fax(1, DENTAL, { read_at: '2026-03-02T15:04:00Z' }),
      fax(2, DENTAL),
      fax(3, DENTAL, { direction: 'outbound', read_at: '2026-03-03T09:30:00Z' }),
    ],
    secureFaxes: [
      secureFax('lab-results', 'scanned-fax.pdf'),
      secureFax('damaged', 'unreadable.pdf'),
      secureFax('last-year', 'scanned-fax.pdf', 'expired'),
    ],
    files: { 'scanned-fax.pdf': createScannedFax(5), 'unreadable.pdf': Buffer.from('No PDF at all.') },
    systemSettings: [
      { pbx_id: ORTHODONTICS, default_time_zone: 'Central Time (US & Canada)' },
      { pbx_id: HOTEL, default_time_zone: 'Greenwich Mean Time (UK)' },
    ],
    voipProfiles: [
      { id: 1, pbx_id: DENTAL, full_name: 'Night assistant', subject_type: 'bot' },
      { id: 2, pbx_id: DENTAL, full_name: 'Anna Peeters', subject_type: 'user' },
    ],
  }
}

function pbx(id: number, name: string, rest: Partial<Pbx> = {}): Pbx {
  return {
    id,
    uuid: toUuid('b', id),
    name,
    features: {
      messaging_enabled: true,
      web_app_call_logs: true,
      call_analytics: true,
      agent_statuses: true,
      show_texting: true,
      is_selvane: false,
    },
    partner: null,
    company_country: 'US',
    industry_type: 'dental',
    billing_info: { plan_name: 'Complete' },
    ...rest,
  }
}

/** Names that a search has to take letter for letter stand among the first. */
function nameBranch(number: number): string {
  if (number === 2) return 'Smith & Sons #2'
  if (number === 3) return 'Clínica São João'
  return `Riverside Dental ${number}`
}

function person(
  id: number,
  username: string,
  first_name: string,
  last_name: string,
  pbx_ids: number[],
  rest: Partial<Person> = {},
): Person {
  return {
    id,
    uuid: toUuid('a', id),
    username,
    password: PASSWORD,
    first_name,
    last_name,
    email: `${username}@practice.example`,
    is_staff: false,
    is_superuser: false,
    roles: [PORTAL_USER],
    pbx_ids,
    ...rest,
  }
}

function line(
  id: number,
  pbx_id: number,
  number: string,
  name: string,
  user_id: number | null,
): SeedExtension {
  return {
    id,
    uuid: toUuid('e', id),
    pbx_id,
    number,
    name,
    type: 'ExtensionLine',
    user_id,
    sip_password: `line-${id}`,
  }
}

function phoneNumber(id: number, pbx_id: number, name: string, number: string, number_for_display: string) {
  return { id, pbx_id, name, number, number_for_display }
}

function messageGroup(
  id: number,
  pbx_id: number,
  name: string,
  number: string,
  number_for_display: string,
  unread_indicator_count: number,
) {
  const phone_numbers = [{ number, number_for_display, is_primary_sms: true }]
  return { id, pbx_id, name, phone_numbers, unread_indicator_count }
}

function fax(id: number, pbx_id: number, rest: Partial<FaxRecord> = {}): FaxRecord & OfPbx {
  return { id, pbx_id, direction: 'inbound', status: 'succeeded', read_at: null, ...rest }
}

function secureFax(token: string, file: string, status = 'valid'): SeedSecureFax {
  return {
    token,
    status,
    file,
    password: PASSWORD,
    attempts_remaining: 3,
    downloads_remaining: 5,
    from_number: '+1 202-555-0147',
    to_number: '+1 202-555-0101',
    received_at: '2026-03-02T15:04:00Z',
  }
}

/** The same record has the same uuid in every run. */
function toUuid(kind: string, id: number): string {
  return `${kind.repeat(8)}-0000-4000-8000-${String(id).padStart(12, '0')}`
}
