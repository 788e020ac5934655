import { Temporal } from 'temporal-polyfill'
import { expect, it } from 'vitest'
import type { ScheduleEventRecord } from '@/core/service/schedules'
import {
  buildOverrideEventPayload,
  pickOverrideChanges,
  toOverrideFormValues,
} from '../overrides/override-values'
import { buildRRuleFromRecurrenceForm, parseRRuleToRecurrenceForm } from './recurrence'
import {
  createEventForUnchangedWeekdays,
  findSlotWithSiblings,
  getOpeningHoursToSave,
  readCurrentOrNextOverrideOfEvent,
  readOpeningHoursSlots,
} from './schedule-event'
import { toZonedDateTime } from './times'

const LA = 'America/Los_Angeles'
const event = (rest: Partial<ScheduleEventRecord>): ScheduleEventRecord => ({
  id: 'a',
  schedule_id: 's',
  summary: 'Closed',
  dtstart: '20261225T000000',
  duration: 'P1D',
  fbtype: 'BUSY-UNAVAILABLE',
  switchboard_routing: 'CLOSED',
  ...rest,
})
const at = (text: string) => Temporal.Instant.from(text)
const startOf = (record: ScheduleEventRecord, now: string, zone = LA) =>
  readCurrentOrNextOverrideOfEvent(record, zone, at(now))?.start.toPlainDateTime().toString()

it.each([
  ['an instant', '20270115T090000Z', '2027-01-15T09:00:00'],
  ['a date', '20270115', '2027-01-15T08:00:00'],
  ['a date with hyphens', '2027-01-15', '2027-01-15T08:00:00'],
  ['a local time', '20270115T090000', '2027-01-15T17:00:00'],
])('converts %s to the target time zone', (_what, text, expected) => {
  expect(toZonedDateTime(text, LA, 'Europe/London').toPlainDateTime().toString()).toBe(expected)
})

it.each([
  ['is in effect', {}, '2026-12-25T20:00:00Z', '2026-12-25T00:00:00'],
  ['is over', {}, '2026-12-26T08:00:00Z', undefined],
  ['repeats each year', { rrule: 'FREQ=YEARLY' }, '2027-01-01T00:00:00Z', '2027-12-25T00:00:00'],
  [
    'has an excluded date',
    { rrule: 'FREQ=YEARLY', exdate: '20271225T000000' },
    '2027-01-01T00:00:00Z',
    '2028-12-25T00:00:00',
  ],
  [
    'ends on a date in its own time zone',
    { rrule: 'FREQ=DAILY;UNTIL=20261231' },
    '2027-01-01T07:00:00Z',
    '2026-12-31T00:00:00',
  ],
  [
    'ends at a local time',
    { rrule: 'FREQ=DAILY;UNTIL=20261231T235959' },
    '2027-01-01T07:00:00Z',
    '2026-12-31T00:00:00',
  ],
  ['has listed days', { rdate: '20270329T000000' }, '2027-01-01T00:00:00Z', '2027-03-29T00:00:00'],
  [
    'has another time zone than its schedule',
    { time_zone: 'America/New_York' },
    '2026-12-20T00:00:00Z',
    '2026-12-25T00:00:00',
  ],
])('finds the next occurrence of an event that %s', (_what, rest, now, expected) => {
  expect(startOf(event(rest), now)).toBe(expected)
})

// In 2027, the clocks go forward on Sunday, March 14, and back on Sunday, November 7.
it.each([
  ['to midnight', { dtstart: '20210103T000000', dtend: '20210104T000000' }, { start: 0, end: 1440 }],
  ['across the clock change', { dtstart: '20210103T000000', duration: 'PT8H' }, { start: 0, end: 480 }],
  ['in the skipped hour', { dtstart: '20210103T023000', duration: 'PT6H' }, { start: 150, end: 510 }],
  ['into the next day', { dtstart: '20210103T200000', duration: 'PT6H' }, { start: 1200, end: 1560 }],
])('reads the same local times for weekly hours %s in every week', (_what, times, expected) => {
  const hours = event({ fbtype: 'free', rrule: 'FREQ=WEEKLY', duration: null, ...times })
  for (const now of ['2027-03-13T12:00:00Z', '2027-06-01T12:00:00Z', '2027-11-06T12:00:00Z']) {
    expect(readOpeningHoursSlots(hours, LA, at(now))).toMatchObject([{ day: 0, ...expected }])
  }
})

it('lists hours of several weekdays for each of them, and keeps the others when one is deleted', () => {
  const hours = event({ fbtype: 'FREE', rrule: 'FREQ=WEEKLY;BYDAY=MO,TU,FR', dtstart: '20210104T090000' })
  const slots = readOpeningHoursSlots({ ...hours, duration: 'PT8H' }, LA)
  expect(slots.map(({ day, start, end }) => [day, start, end])).toEqual([
    [1, 540, 1020],
    [2, 540, 1020],
    [5, 540, 1020],
  ])
  const found = findSlotWithSiblings([{ ...hours, duration: 'PT8H' }], slots[0]?.id ?? '', LA)
  expect(createEventForUnchangedWeekdays(found?.others ?? [], LA)).toMatchObject({
    dtstart: expect.stringMatching(/T090000$/),
    rrule: 'FREQ=WEEKLY;BYDAY=TU,FR',
  })
})

it('keeps the end that a colleague changed when the user changes only the start', () => {
  const shown = { day: 1, start: 540, end: 1020 }
  expect(getOpeningHoursToSave({ ...shown, start: 480 }, shown, { ...shown, end: 1080 })).toEqual({
    day: 1,
    start: 480,
    end: 1080,
  })
})

it('ends a closure at nine even on the day of a clock change', () => {
  const closure = event({ dtstart: '20270314T000000', duration: 'PT9H' })
  const read = (now: string) =>
    readCurrentOrNextOverrideOfEvent(closure, LA, at(now))?.end.toPlainTime().toString()
  expect(read('2027-03-14T15:59:00Z')).toBe('09:00:00')
  expect(read('2027-03-14T16:00:00Z')).toBeUndefined()
})

it.each([
  'FREQ=DAILY;INTERVAL=2;COUNT=5',
  'FREQ=WEEKLY;INTERVAL=1;BYDAY=MO,WE',
  'FREQ=MONTHLY;INTERVAL=1;BYMONTHDAY=8',
  'FREQ=MONTHLY;INTERVAL=1;BYSETPOS=2;BYDAY=MO',
  'FREQ=YEARLY;INTERVAL=1;BYMONTH=3;BYSETPOS=2;BYDAY=MO',
  'FREQ=YEARLY;INTERVAL=1;BYMONTH=3;BYMONTHDAY=8;UNTIL=20300309T075959Z',
])('converts %s to form values and back', rule => {
  const form = parseRRuleToRecurrenceForm(rule, '2027-03-08', LA)
  expect(form && buildRRuleFromRecurrenceForm(form, '2027-03-08', LA)).toBe(rule)
})

it.each(['FREQ=YEARLY;BYMONTH=5;BYDAY=-1MO', 'FREQ=MONTHLY;BYMONTHDAY=1,15', 'FREQ=HOURLY'])(
  'returns no form values for %s, which the form cannot express',
  rule => {
    expect(parseRRuleToRecurrenceForm(rule, '2027-05-31', LA)).toBeUndefined()
  },
)

it('moves all listed dates of a holiday to its new hours', () => {
  const holiday = event({ rdate: '20270329T000000,20280417T000000', exdate: '20290402' })
  const read = readCurrentOrNextOverrideOfEvent(holiday, LA, at('2026-12-01T00:00:00Z'))
  if (!read) throw new Error('There is no holiday.')
  const values = { ...toOverrideFormValues(read, LA), isAllDay: false, startTime: '13:00', endTime: '18:00' }
  expect(buildOverrideEventPayload(values, LA, holiday)).toMatchObject({
    dtstart: '20261225T130000',
    dtend: '20261225T180000',
    duration: 'PT5H',
    rdate: '20270329T130000,20280417T130000',
    exdate: '20290402T130000',
  })
})

it('sends the new name of a closure without the times that a colleague may have changed', () => {
  const closure = event({})
  const read = readCurrentOrNextOverrideOfEvent(closure, LA, at('2026-12-01T00:00:00Z'))
  if (!read) throw new Error('There is no closure.')
  const payload = buildOverrideEventPayload({ ...toOverrideFormValues(read, LA), name: 'Inventory' }, LA)
  const fbtype = 'BUSY-UNAVAILABLE'
  expect(pickOverrideChanges(payload, { name: 'Inventory' }, closure)).toEqual({
    summary: 'Inventory',
    fbtype,
  })
  const { summary: _, switchboard_routing: __, ...times } = payload
  expect(times).not.toHaveProperty('rrule')
  expect(pickOverrideChanges(payload, { endDate: '2026-12-26' }, closure)).toEqual({ ...times, rrule: null })
})
