// Builds new opening hours, and changes to those of single weekdays. All other dates of an event stay as they are.
import { Temporal } from 'temporal-polyfill'
import { getChangedFields } from '@/core/formats/deep-equal'
import type { ScheduleEventFields, ScheduleEventRecord } from '@/core/service/schedules'
import { formatUntil, formatWeekdays, hasRulePart, replaceRuleParts } from './recurrence'
import {
  createRule,
  isOpeningHoursEvent,
  type OpeningHoursSlot,
  readOpeningHoursSlots,
} from './schedule-event'
import { formatBasicIsoDateTime, replaceTimes, toZonedDateTime } from './times'

export type OpeningHoursTimes = Pick<OpeningHoursSlot, 'day' | 'start' | 'end'>

/** Builds opening hours that repeat weekly, beginning this week. */
export function buildWeeklyHoursEvent(hours: OpeningHoursTimes, timeZone: string): ScheduleEventFields {
  const today = Temporal.Now.plainDateISO(timeZone)
  return {
    ...OPENING_HOURS_FIELDS,
    ...toTimeFields(moveToWeekday(today, hours.day), hours),
    rrule: 'FREQ=WEEKLY',
    time_zone: timeZone,
  }
}

const OPENING_HOURS_FIELDS = {
  summary: 'Open',
  fbtype: 'FREE',
  switchboard_routing: 'OPEN',
  ui_component: 'WEEKLY_HOURS',
}

/**
 * Returns the date of a weekday in the same week, from Monday to Sunday. New and moved hours must use the same week: new
 * ones that are moved to today would otherwise begin a week later.
 */
function moveToWeekday(date: Temporal.PlainDate, day: number): Temporal.PlainDate {
  return date.add({ days: (day || 7) - date.dayOfWeek })
}

function toTimeFields(date: Temporal.PlainDate, { start, end }: Pick<OpeningHoursTimes, 'start' | 'end'>) {
  const midnight = date.toPlainDateTime()
  return {
    dtstart: formatBasicIsoDateTime(midnight.add({ minutes: start })),
    dtend: formatBasicIsoDateTime(midnight.add({ minutes: end })),
    duration: Temporal.Duration.from({ minutes: end - start })
      .round({ largestUnit: 'hour' })
      .toString(),
  }
}

/**
 * Returns how to delete the opening hours of a weekday, or `undefined` if they no longer exist. Without `changes`, their
 * event has no other dates, so it must be deleted.
 */
export function buildOpeningHoursDeletion(
  records: readonly ScheduleEventRecord[],
  shown: OpeningHoursSlot,
  timeZone: string,
): { eventId: string; changes: ScheduleEventFields | undefined } | undefined {
  const found = findOpeningHours(records, shown, timeZone)
  if (!found) return undefined
  const { record, otherDays } = found
  return { eventId: record.id, changes: limitToWeekdays(record, otherDays, timeZone)?.changes }
}

/**
 * Returns how to change the opening hours of a weekday, or `undefined` if they no longer exist. If their event has other
 * weekdays, these keep their hours, and `created` is a new event for the changed one, unless that already exists.
 */
export function buildOpeningHoursChange(
  records: readonly ScheduleEventRecord[],
  shown: OpeningHoursSlot,
  selected: OpeningHoursTimes,
  timeZone: string,
): { eventId: string; changes: ScheduleEventFields; created?: ScheduleEventFields } | undefined {
  const found = findOpeningHours(records, shown, timeZone)
  if (!found) return undefined
  const { record, slot, otherDays } = found
  const { rrule, rdate, exdate } = record
  const dates = limitToWeekdays(record, [slot.day], timeZone)
  if (!dates) return undefined
  const hours = getOpeningHoursToSave(selected, shown, slot)
  const moveToDay = (time: Temporal.ZonedDateTime) =>
    moveToWeekday(time.withTimeZone(timeZone).toPlainDate(), hours.day)
  const eventZone = record.time_zone || timeZone
  const replaceListedTimes = (list: string) => replaceTimes(list, hours.start, eventZone, timeZone)
  const changed = {
    ...toTimeFields(moveToDay(dates.first), hours),
    ...(rrule && {
      rrule: replaceRuleParts(rrule, {
        ...(hasRulePart(rrule, 'BYDAY') && { BYDAY: formatWeekdays([hours.day]) }),
        // The stored end may be the time at which the last date begins.
        ...(dates.last && { COUNT: undefined, UNTIL: formatUntil(moveToDay(dates.last), timeZone) }),
      }),
    }),
    ...(exdate && { exdate: replaceListedTimes(exdate) }),
    time_zone: timeZone,
  }
  const eventId = record.id
  const others = limitToWeekdays(record, otherDays, timeZone)
  if (!others) return { eventId, changes: { ...changed, ...(rdate && { rdate: replaceListedTimes(rdate) }) } }
  const created = { ...OPENING_HOURS_FIELDS, summary: record.summary, ...changed }
  // An earlier attempt may have created the new event, and then failed to change the old one.
  const isCreated = records.some(other => hasSameDates(other, created, timeZone))
  return { eventId, changes: others.changes, ...(!isCreated && { created }) }
}

/** Compares opening hours. The service may format times with other separators. */
function hasSameDates(record: ScheduleEventRecord, created: ScheduleEventFields, timeZone: string): boolean {
  const readDates = ({ dtstart, dtend, rrule, exdate }: ScheduleEventFields) =>
    [dtstart, dtend, rrule, exdate].map(text => text?.replace(/[-:]/g, '') ?? '').join()
  return (
    isOpeningHoursEvent(record) &&
    (record.time_zone || timeZone) === timeZone &&
    readDates(record) === readDates(created)
  )
}

/** Returns the stored times with those that the user changed, because a colleague may have changed the others. */
function getOpeningHoursToSave(
  selected: OpeningHoursTimes,
  shown: OpeningHoursTimes,
  stored: OpeningHoursTimes,
): OpeningHoursTimes {
  const merged = { ...stored, ...getChangedFields(shown, selected) }
  return merged.start < merged.end ? merged : selected
}

/** Finds the event of the opening hours of a weekday, and its other weekdays. */
function findOpeningHours(
  records: readonly ScheduleEventRecord[],
  { eventId, day, start, end }: OpeningHoursSlot,
  timeZone: string,
) {
  const all = records.flatMap(record => {
    const slots = readOpeningHoursSlots(record, timeZone)
    return slots.map(slot => ({
      record,
      slot,
      otherDays: slots.flatMap(other => (other === slot ? [] : other.day)),
    }))
  })
  const sameDay = all.filter(({ slot }) => slot.day === day)
  const isSameEvent = ({ record }: { record: ScheduleEventRecord }) => record.id === eventId
  const sameHours = sameDay.filter(({ slot }) => slot.start === start && slot.end === end)
  // A changed weekday may have got an event of its own, which the list doesn't contain yet.
  return sameHours.find(isSameEvent) ?? sameHours[0] ?? sameDay.find(isSameEvent)
}

/**
 * Limits an event to some of its weekdays. Returns the changed fields, and the first and last of the remaining dates.
 * Returns `undefined` if there are none.
 */
function limitToWeekdays(record: ScheduleEventRecord, days: readonly number[], timeZone: string) {
  if (days.length === 0) return undefined
  const { dtstart, dtend, rrule } = record
  const eventZone = record.time_zone || timeZone
  const start = toZonedDateTime(dtstart, eventZone, eventZone)
  if (!rrule || !hasRulePart(rrule, 'BYDAY')) {
    return { changes: {}, first: start, last: rrule ? findLastDate(rrule, start) : undefined }
  }
  const lastOfAllDays = hasRulePart(rrule, 'COUNT') ? findLastDate(rrule, start) : undefined
  const limitedRule = replaceRuleParts(rrule, {
    BYDAY: formatWeekdays(days),
    ...(lastOfAllDays && { COUNT: undefined, UNTIL: formatUntil(lastOfAllDays.toPlainDate(), eventZone) }),
  })
  const first = createRule(limitedRule, start).next(start, true)
  if (!first) return undefined
  const delay = start.toPlainDate().until(first.toPlainDate())
  const move = (time: string) =>
    formatBasicIsoDateTime(toZonedDateTime(time, eventZone, eventZone).toPlainDateTime().add(delay))
  return {
    changes: {
      rrule: limitedRule,
      ...(!delay.blank && { dtstart: move(dtstart), ...(dtend && { dtend: move(dtend) }) }),
    },
    first,
    last: findLastDate(limitedRule, start),
  }
}

/** Returns `undefined` for a rule without an end. */
function findLastDate(rrule: string, start: Temporal.ZonedDateTime): Temporal.ZonedDateTime | undefined {
  const hasEnd = hasRulePart(rrule, 'COUNT') || hasRulePart(rrule, 'UNTIL')
  return hasEnd ? (createRule(rrule, start).previous(LATEST_TIME, true) ?? undefined) : undefined
}

const LATEST_TIME = Temporal.ZonedDateTime.from('9999-12-31T00:00[UTC]')
