import { expect, it } from 'vitest'
import type { CallContact } from '../../../bridge/calls'
import { formatMonthDayYear, readPatientDetails } from './patient-details'

const contact = { version: 2, phone_number: '', contact_external_id: '' }
const NOW = Date.parse('2026-03-10T12:00:00Z')
const day = (offset: number, hours = 1) => ({
  start_time: new Date(NOW + offset * 86_400_000).toISOString(),
  end_time: new Date(NOW + offset * 86_400_000 + hours * 3_600_000).toISOString(),
})

it('finds the next and the previous appointment', () => {
  const read = (...appointments: object[]) => {
    const record: CallContact = { ...contact, integration_data: { appointment: { ...appointments } } }
    const { nextAppointment, previousAppointment } = readPatientDetails(record, NOW)
    return [nextAppointment, previousAppointment].map(found => found && found.start.getTime() - NOW)
  }
  const DAY = 86_400_000
  expect(read(day(30), day(7), day(-90), day(-60))).toEqual([7 * DAY, -60 * DAY])
  // The appointment that is still running began before the other one ended.
  expect(read(day(-0.5, 24), day(-1, 18))).toEqual([undefined, -1 * DAY])
  expect(read({ start_time: 'soon' })).toEqual([undefined, undefined])
})

it.each([
  ['125.00', 125],
  [0, 0],
  ['', undefined],
  ['n/a', undefined],
  [null, undefined],
])('parses a balance of %o', (balance, amount) => {
  const data = { balance: { 10: { balance: 7 }, 9: { balance } } }
  expect(readPatientDetails({ ...contact, integration_data: data }).balance).toBe(amount)
})

it('formats days the same in every time zone', () => {
  expect(readPatientDetails({ ...contact, date_of_birth: '1987-04-06T00:00:00Z' }).dateOfBirth).toBe(
    '04/06/1987',
  )
  expect(readPatientDetails({ ...contact, date_of_birth: 'unknown' }).dateOfBirth).toBeUndefined()
  expect(formatMonthDayYear(new Date(2026, 0, 5, 23))).toBe('01/05/2026')
  expect(readPatientDetails({ ...contact, version: 1, date_of_birth: '1987-04-06' })).toEqual({})
})
