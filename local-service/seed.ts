// The initial users, PBXs and extensions. All other records refer to them, and each file in `records/` creates its own.
// All users have the same password.
import type { Extension } from '@/core/service/extensions'
import type { Pbx } from '@/core/service/pbxes'
import type { UserRoles } from '@/core/service/users'

export interface SeedUser extends UserRoles {
  id: number
  uuid: string
  username: string
  password: string
  first_name: string
  last_name: string
  email: string
  /** The PBXs to which the user has access. */
  pbx_ids: number[]
}

interface OfPbx {
  id: number
  pbx_id: number
}

/** An extension, ring group or queue. `user_id` is the user of an extension. */
export interface SeedExtension extends Extension, OfPbx {
  user_id: number | null
  /** The password with which softphones register. Their username is the uuid. */
  sip_password: string
  /** The members of a ring group or queue. Default: all extensions. */
  member_ids?: number[]
  /** The number to which all calls are forwarded. */
  forwarded_to?: string | null
}

export interface Seed {
  pbxes: Pbx[]
  people: SeedUser[]
  extensions: SeedExtension[]
  parkingLots: (OfPbx & { number: string })[]
}

export const PASSWORD = 'open-sesame'

export const DENTAL = 7
export const ORTHODONTICS = 8
export const HOTEL = 9
/**
 * A large PBX: 999 extensions with agents, 60 queues, one of them busy, 3,200 phone numbers and the calls of a year.
 */
export const CLINICS = 10
/** A PBX without a time zone and without a call center. */
export const LABORATORY = 11
/** A PBX with a user who has three extensions, and one without any. */
const PRACTICE = 12
/** A PBX with 2,000 users. One of them has two extensions and a desk phone. */
export const HARBOR = 13
/** A PBX with a user of every role. */
export const HARBOR_NORTH = 14
const HARBOR_SOUTH = 15
/** A PBX with names in another script. */
export const SEOUL = 16
const KATHMANDU = 17
const HYDERABAD = 18
const FIRST_BRANCH = 101

/** The extensions with a switchboard. */
export const BOARDS = {
  mainMenu: 1080,
  everyKind: 1081,
  afterHours: 1082,
  oldLine: 1083,
  dentists: 1084,
  hygienists: 1085,
  clinics: 12_001,
}

/** The only extension of a PBX with a call queue that doesn't belong to the queue. */
export const LINE_OUTSIDE_QUEUES = 1233

const SUPER_ADMINISTRATOR = { name: 'super_admin', type: 'Super Administrator' }
const SENIOR_ADMINISTRATOR = { name: 'senior', type: 'Senior Administrator' }
const ADMINISTRATOR = { name: 'admin', type: 'Administrator' }
const INTERNAL_ADMINISTRATOR = { name: 'vantri', type: 'Internal Administrator' }
const PORTAL_UNRESTRICTED = { name: 'unrestricted', type: 'Portal Unrestricted' }
const PORTAL_RESTRICTED = { name: 'restricted', type: 'Portal Restricted' }
export const PORTAL_USER = { name: 'user', type: 'Portal Limited' }

/** The roles that a user can be given. */
export const ROLES = [
  SUPER_ADMINISTRATOR,
  SENIOR_ADMINISTRATOR,
  ADMINISTRATOR,
  PORTAL_UNRESTRICTED,
  PORTAL_RESTRICTED,
  PORTAL_USER,
].map((role, index) => ({ id: 1 + index, ...role }))

const FEATURES: Pbx['features'] = {
  messaging_enabled: true,
  web_app_call_logs: true,
  call_analytics: true,
  agent_statuses: true,
  show_texting: true,
  is_selvane: false,
}

export const HOTEL_LINES = 499
const ROOM_KINDS = ['Double', 'Double, lake view', 'Single', 'Suite']

/** The link with which the practice software of one PBX opens a patient. */
const RECORD_LINK =
  'https://records.example/patients/@@patientDisplayId?contact=@@contactId&number=@@callerNumber'

export function createSeed(): Seed {
  const branches = Array.from({ length: 3000 }, (_, index) => FIRST_BRANCH + index)
  return {
    pbxes: [
      pbx(DENTAL, 'Bright Smile Dental'),
      pbx(ORTHODONTICS, 'Müller Orthodontics', {
        partner: { key: 'halvoro', deep_link_pattern: RECORD_LINK },
        features: { ...FEATURES, is_selvane: true },
      }),
      pbx(HOTEL, 'Hotel Seeblick', { industry_type: 'hospitality', company_country: 'GB' }),
      pbx(CLINICS, 'Lakeside Clinics'),
      pbx(LABORATORY, 'Lakeside Laboratory', { features: { ...FEATURES, agent_statuses: false } }),
      pbx(PRACTICE, 'Ortega & Weiss'),
      pbx(HARBOR, 'Harbor Health'),
      pbx(HARBOR_NORTH, 'Harbor North'),
      pbx(HARBOR_SOUTH, 'Harbor South'),
      pbx(SEOUL, '서울 미소 치과'),
      pbx(KATHMANDU, 'हिमाल दन्त क्लिनिक'),
      pbx(HYDERABAD, 'విజయ డెంటల్ క్లినిక్'),
      ...branches.map((id, index) => pbx(id, nameBranch(index + 1))),
    ],
    people: [
      createUser(1, 'anna', 'Anna', 'Peeters', [DENTAL], { roles: [ADMINISTRATOR] }),
      createUser(2, 'jose', 'José', 'Núñez', [DENTAL, ORTHODONTICS]),
      createUser(3, 'mia', 'Mia', 'Hart', [DENTAL]),
      createUser(4, 'otto', 'Otto', 'Brandt', [HOTEL], { roles: [ADMINISTRATOR] }),
      createUser(5, 'nora', 'Nora', 'Body', []),
      createUser(6, 'sixteen', 'Sina', 'Teen', branches.slice(0, 16)),
      createUser(7, 'thousands', 'Theo', 'Sands', branches, {
        roles: [INTERNAL_ADMINISTRATOR],
        is_staff: true,
      }),
      createUser(8, 'grace', 'Grace', 'Okafor', [CLINICS, LABORATORY], { roles: [ADMINISTRATOR] }),
      createUser(9, 'sofia', 'Sofia', 'Lindqvist', [DENTAL], { roles: [SENIOR_ADMINISTRATOR] }),
      createUser(11, 'lucia', 'Lucía', 'Ortega', [PRACTICE]),
      createUser(12, 'paul', 'Paul', 'Weiss', [PRACTICE]),
      // An employee of the service, without an extension.
      createUser(15, 'ivy', 'Ivy', 'Sorel', [DENTAL], { email: 'ivy@vantri.example' }),
      createUser(21, 'vera', 'Vera', 'Lindholm', [HARBOR, HARBOR_NORTH, HARBOR_SOUTH], {
        roles: [SENIOR_ADMINISTRATOR],
      }),
      createUser(22, 'tess', 'Tess', 'Moreau', [HARBOR, HARBOR_NORTH, HARBOR_SOUTH]),
      createUser(23, 'omar', 'Omar', 'Haddad', [HARBOR, HARBOR_NORTH], { roles: [PORTAL_RESTRICTED] }),
      createUser(24, 'ruth', 'Ruth', 'Kowalski', [HARBOR_NORTH], { roles: [SUPER_ADMINISTRATOR] }),
      createUser(25, 'adam', 'Adam', 'Ferreira', [HARBOR_NORTH], { roles: [ADMINISTRATOR] }),
      createUser(26, 'uma', 'Uma', 'Rao', [HARBOR_NORTH], { roles: [PORTAL_UNRESTRICTED] }),
      // Users of the hotel: housekeeping, the front desk, and an employee of the service.
      createUser(31, 'hana', 'Hana', 'Novak', [HOTEL], { roles: [PORTAL_RESTRICTED] }),
      createUser(32, 'felix', 'Felix', 'Lang', [HOTEL], { roles: [PORTAL_UNRESTRICTED] }),
      createUser(33, 'stella', 'Stella', 'Marsh', [HOTEL], {
        roles: [INTERNAL_ADMINISTRATOR],
        is_staff: true,
      }),
      // An employee of the service, and a superuser who isn't one.
      createUser(34, 'sven', 'Sven', 'Holm', [CLINICS, LABORATORY], {
        roles: [INTERNAL_ADMINISTRATOR],
        is_staff: true,
      }),
      createUser(35, 'sula', 'Sula', 'Reyes', [CLINICS, LABORATORY], {
        roles: [SUPER_ADMINISTRATOR],
        is_superuser: true,
      }),
      createUser(41, 'jiwoo', '지우', '김', [SEOUL, KATHMANDU, HYDERABAD], { roles: [ADMINISTRATOR] }),
      createUser(42, 'sita', 'सीता', 'श्रेष्ठ', [KATHMANDU]),
      createUser(43, 'venkat', 'వెంకట్', 'రెడ్డి', [HYDERABAD]),
      createUser(44, 'ines', 'Inés', 'Ibáñez Güell', [SEOUL]),
      // An employee of the service without a special role.
      createUser(27, 'flora', 'Flora', 'Weber', [HARBOR_NORTH], { is_staff: true }),
    ],
    extensions: [
      line(1001, DENTAL, '1001', 'Anna Peeters', 1),
      line(1002, DENTAL, '1002', 'José Núñez', 2),
      line(1003, DENTAL, '1003', 'Mia Hart', 3),
      line(1004, DENTAL, '1004', 'Front desk', null),
      { ...line(1005, DENTAL, '200', 'Everyone', null), type: 'ExtensionRingGroup' },
      { ...line(1006, DENTAL, '300', 'Appointments', null), type: 'ExtensionCallQueue' },
      { ...line(1011, DENTAL, '400', 'Staff meeting', null), type: 'ExtensionConferenceRoom' },
      { ...line(1012, DENTAL, '500', 'Front desk fax', null), type: 'ExtensionVirtualFaxMachine' },
      { ...line(1013, DENTAL, '501', 'Billing fax', null), type: 'ExtensionVirtualFaxMachine' },
      line(1007, ORTHODONTICS, '101', 'Reception', 2),
      line(1008, ORTHODONTICS, '102', 'Dr. Müller', null),
      // Other users can move faxes to this machine but not read them.
      { ...line(1015, DENTAL, '502', 'Management fax', 3), type: 'ExtensionVirtualFaxMachine' },
      { ...line(1014, ORTHODONTICS, '500', 'Reception fax', null), type: 'ExtensionVirtualFaxMachine' },
      ...Array.from({ length: 119 }, (_, index) => ({
        ...line(1101 + index, ORTHODONTICS, String(501 + index), `Branch ${index + 1} fax`, null),
        type: 'ExtensionVirtualFaxMachine',
      })),
      line(1009, HOTEL, '0', 'Reception', 4),
      // Most floors have no rooms in the initial hotel records.
      ...Array.from({ length: HOTEL_LINES }, (_, index) => hotelRoom(index)),
      sharedVoicemailBox(1020, '600', 'Emergencies', null),
      // Only its owner has access.
      sharedVoicemailBox(1021, '601', 'Management', 3),
      ...Array.from({ length: 55 }, (_, index) =>
        sharedVoicemailBox(1022 + index, String(602 + index), `Treatment room ${index + 1}`, null),
      ),
      switchboard(BOARDS.mainMenu, DENTAL, '700', 'Main menu'),
      switchboard(BOARDS.everyKind, DENTAL, '701', 'Every kind'),
      switchboard(BOARDS.afterHours, DENTAL, '702', 'After hours'),
      switchboard(BOARDS.oldLine, DENTAL, '703', 'Old line'),
      switchboard(BOARDS.dentists, DENTAL, '704', 'Dentists'),
      switchboard(BOARDS.hygienists, DENTAL, '705', 'Hygienists'),
      switchboard(BOARDS.clinics, CLINICS, '4001', 'All clinics'),
      line(1220, LABORATORY, '10', 'Front desk', 8),
      { ...line(1221, LABORATORY, '11', 'Cold store', null), is_active: false },
      { ...line(1222, LABORATORY, '20', 'Everyone', null), type: 'ExtensionRingGroup' },
      { ...line(1223, LABORATORY, '40', 'Results', null), type: 'ExtensionConferenceRoom' },
      { ...line(1224, LABORATORY, '50', 'Orders', null), type: 'ExtensionVirtualFaxMachine' },
      { ...line(1225, LABORATORY, '60', 'Questions', null), type: 'ExtensionSharedVoicemailBox' },
      { ...line(1226, LABORATORY, '70', 'Day and night', null), type: 'ExtensionDialPlan' },
      // Connects each caller with their own voicemail. Lists don't contain it.
      { ...line(1227, LABORATORY, '98', 'Voicemail', null), type: 'ExtensionSystem' },
      { ...line(1230, PRACTICE, '30', 'Appointments', null), type: 'ExtensionCallQueue' },
      line(1231, PRACTICE, '11', 'Lucía Ortega', 11),
      line(1232, PRACTICE, '12', 'Treatment coordinator', 11),
      line(LINE_OUTSIDE_QUEUES, PRACTICE, '13', 'Home office', 11),
      line(1240, HARBOR, '11', 'Omar Haddad', 23),
      line(1241, HARBOR, '12', 'Recall desk', 23),
      line(1250, SEOUL, '101', '접수처', 41),
      line(1251, SEOUL, '102', 'Inés Ibáñez Güell', 44),
      line(1252, KATHMANDU, '101', 'सीता श्रेष्ठ', 42),
      line(1253, HYDERABAD, '101', 'వెంకట్ రెడ్డి', 43),
      ...Array.from({ length: 999 }, (_, index) =>
        line(10_001 + index, CLINICS, String(1001 + index), `Desk ${index + 1}`, index === 0 ? 8 : null),
      ),
      ...Array.from({ length: 60 }, (_, index) => ({
        ...line(11_001 + index, CLINICS, String(3001 + index), `Clinic ${index + 1}`, null),
        type: 'ExtensionCallQueue',
      })),
      { ...line(11_101, CLINICS, '3901', 'Clinic fax', null), type: 'ExtensionVirtualFaxMachine' },
      ...branches.map((id, index) => line(2001 + index, id, '101', 'Front desk', index < 16 ? 6 : 7)),
    ],
    parkingLots: [
      { id: 1, pbx_id: DENTAL, number: '5901' },
      { id: 2, pbx_id: DENTAL, number: '5902' },
    ],
  }
}

function pbx(id: number, name: string, rest: Partial<Pbx> = {}): Pbx {
  return {
    id,
    uuid: toUuid('b', id),
    name,
    features: FEATURES,
    partner: null,
    company_country: 'US',
    industry_type: 'dental',
    billing_info: { plan_name: 'Complete' },
    ...rest,
  }
}

/** Returns the name of a PBX. Some contain special characters, which a search must handle. */
function nameBranch(number: number): string {
  if (number === 2) return 'Smith & Sons #2'
  if (number === 3) return 'Clínica São João'
  return `Riverside Dental ${number}`
}

export function createUser(
  id: number,
  username: string,
  first_name: string,
  last_name: string,
  pbx_ids: number[],
  rest: Partial<SeedUser> = {},
): SeedUser {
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

function switchboard(id: number, pbx_id: number, number: string, name: string): SeedExtension {
  return { ...line(id, pbx_id, number, name, null), type: 'ExtensionDialPlan' }
}

/** Creates the extension of a room. Each floor has twelve: 101 to 112, 201 … */
export function hotelRoom(index: number): SeedExtension {
  const number = String((Math.floor(index / 12) + 1) * 100 + (index % 12) + 1)
  return line(14_001 + index, HOTEL, number, ROOM_KINDS[index % ROOM_KINDS.length] ?? '', null)
}

function sharedVoicemailBox(id: number, number: string, name: string, user_id: number | null): SeedExtension {
  return { ...line(id, DENTAL, number, name, user_id), type: 'ExtensionSharedVoicemailBox' }
}

/** Returns a uuid that is the same for this record in every run. */
export function toUuid(kind: string, id: number): string {
  return `${kind.repeat(8)}-0000-4000-8000-${String(id).padStart(12, '0')}`
}
