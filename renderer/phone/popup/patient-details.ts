// Reads details about a caller, such as appointments and balance, from the data of the practice software.
import type { CallContact } from '../../../bridge/calls'
import { isV2Contact } from '../contact-identity'

interface Appointment {
  start: Date
  /** The appointment's status, as text from the practice software. */
  status: string
}

interface PatientDetails {
  dateOfBirth: string | undefined
  defaultLocation: string | undefined
  nextAppointment: Appointment | undefined
  previousAppointment: Appointment | undefined
  insurance: string | undefined
  balance: number | undefined
}

/** Returns the caller's details. Only contacts of version 2 have them. */
export function readPatientDetails(contact: CallContact, now = Date.now()): Partial<PatientDetails> {
  if (!isV2Contact(contact)) return {}
  const { appointment, insurance, balance } = toRecord(contact.integration_data)
  const appointments = Object.values(toRecord(appointment)).flatMap(readAppointment)
  const upcoming = appointments.filter(({ start }) => start > now)
  const past = appointments.filter(({ start }) => start <= now)
  // An appointment that is still running is ordered by its start, past ones by their end.
  const passedAt = ({ start, end }: Times) => (end <= now ? end : start)
  return {
    dateOfBirth: formatCalendarDate(contact.date_of_birth),
    defaultLocation: toText(contact.default_location),
    nextAppointment: toAppointment(upcoming.toSorted((one, other) => one.start - other.start)[0]),
    previousAppointment: toAppointment(past.toSorted((one, other) => passedAt(other) - passedAt(one))[0]),
    insurance: toText(findFirst(insurance).insurance_name),
    balance: toAmount(findFirst(balance).balance),
  }
}

interface Times {
  start: number
  end: number
  status: string
}

function readAppointment(value: unknown): Times[] {
  const { start_time, end_time, status } = toRecord(value)
  const start = Date.parse(String(start_time))
  if (Number.isNaN(start)) return []
  return [{ start, end: Date.parse(String(end_time)), status: toText(status) ?? '' }]
}

function toAppointment(times: Times | undefined): Appointment | undefined {
  return times && { start: new Date(times.start), status: times.status }
}

/** Returns the record with the lowest numeric key. */
function findFirst(records: unknown): Record<string, unknown> {
  const [first] = Object.entries(toRecord(records)).toSorted(([one], [other]) => Number(one) - Number(other))
  return toRecord(first?.[1])
}

/** Formats a date without converting time zones, which could shift a birthday by a day. */
function formatCalendarDate(value: unknown): string | undefined {
  const [, year, month, day] = /^(\d{4})-(\d{2})-(\d{2})/.exec(toText(value) ?? '') ?? []
  return year && `${month}/${day}/${year}`
}

export function formatMonthDayYear(date: Date): string {
  const [month, day] = [date.getMonth() + 1, date.getDate()].map(number => String(number).padStart(2, '0'))
  return `${month}/${day}/${date.getFullYear()}`
}

function toAmount(value: unknown): number | undefined {
  const amount = typeof value === 'string' && value.trim() ? Number(value) : value
  return typeof amount === 'number' && Number.isFinite(amount) ? amount : undefined
}

function toText(value: unknown): string | undefined {
  return typeof value === 'string' && value ? value : undefined
}

function toRecord(value: unknown): Record<string, unknown> {
  return typeof value === 'object' && value !== null ? { ...value } : {}
}
