// Simulates calls from patients. Both the realtime connection and the PBX report the call, and the realtime events
// contain the patient's contact.
import { randomUUID } from 'node:crypto'
import type { CallContact } from '../../bridge/calls'
import type { ExternalPhone } from '../pbx/external-phone'
import type { ControlPageCommands, ServiceContext } from '../record-types'

const OFFICE = '+12025550100'
const DAY_MS = 24 * 60 * 60 * 1000

interface Patient {
  name: string
  number: string
  externalId: string
  displayId?: string
  dateOfBirth: string
  /** Appointments, in days from now. */
  appointments?: number[]
}

const PATIENTS = {
  lena: {
    name: 'Lena Hartog',
    number: '+12025550161',
    externalId: '48213',
    displayId: 'P-1042',
    dateOfBirth: '1987-04-16',
    appointments: [-90, 7, 30],
  },
  omar: { name: 'Omar Reyes', number: '+12025550162', externalId: '50977', dateOfBirth: '1994-11-02' },
} satisfies Record<string, Patient>

type PatientName = keyof typeof PATIENTS

export default function patientCallSimulator({ pbx, realtime, now }: ServiceContext) {
  const phones = new Map<PatientName, ExternalPhone>()

  /** Starts a call: sends the realtime event to the pages and rings the softphone. `order` says which comes first. */
  function call(patient: PatientName, callee: string, order: 'page first' | 'phone first' = 'page first') {
    const uuid = randomUUID()
    const { name, number } = PATIENTS[patient]
    const phone = pbx?.getExternalPhone(number, name)
    if (phone) phones.set(patient, phone)
    const steps = [
      () =>
        realtime.ring(callee, {
          uuid,
          name,
          from: number,
          vantri_destination: OFFICE,
          _vantri_contacts: createContacts(PATIENTS[patient], now()),
        }),
      () => void phone?.call(callee, { uuid }),
    ]
    if (order === 'phone first') steps.reverse()
    steps[0]?.()
    setTimeout(() => steps[1]?.(), 300).unref()
    return phone
  }

  const commands: ControlPageCommands = {
    'The patient {patient} calls {person}': ({ read, person }) => {
      const patient = read('patient')
      if (isPatient(patient)) call(patient, person)
    },
    'The patient {patient} hangs up': ({ read }) => {
      const patient = read('patient')
      if (isPatient(patient)) phones.get(patient)?.hangUp()
    },
  }
  return {
    call,
    commands,
    fields: { patient: Object.keys(PATIENTS) },
  }
}

function isPatient(name: string): name is PatientName {
  return Object.hasOwn(PATIENTS, name)
}

/** Returns the contact in both versions. The PBX of the user determines which one the app uses. */
function createContacts(patient: Patient, now: number): CallContact[] {
  const { name, number, externalId, displayId, dateOfBirth, appointments = [] } = patient
  const [first = '', last = ''] = name.split(' ')
  const known = { phone_number: number, contact_external_id: externalId }
  const toTime = (days: number, minutes = 0) => new Date(now + days * DAY_MS + minutes * 60_000).toISOString()
  const appointment = Object.fromEntries(
    appointments.map((days, index) => [
      `${index + 1}`,
      { start_time: toTime(days), end_time: toTime(days, 30), status: days < 0 ? 'completed' : 'confirmed' },
    ]),
  )
  return [
    { ...known, version: 1, name: { full: name, first } },
    {
      ...known,
      version: 2,
      full_name: name,
      given_name: first,
      family_name: last,
      date_of_birth: dateOfBirth,
      sources: [{ id: 1 }],
      external_identifiers: [
        {
          source_fk_id: 1,
          contact_status: 'ACTIVE',
          external_id_value: externalId,
          patient_display_id: displayId ?? null,
        },
      ],
      integration_data: { appointment, balance: { 1: { balance: '125.00' } } },
    },
  ]
}
