// Reads events for display: weekly hours by weekday, and closures by their next occurrence.
import { RRuleTemporal } from 'rrule-temporal'
import { Temporal } from 'temporal-polyfill'
import type { HolidayTemplate, ScheduleEventRecord } from '@/core/service/schedules'
import {
  readFrequencyName,
  readRecurrenceCount,
  readRecurrenceWeekdays,
  replaceRuleParts,
} from './recurrence'
import { formatBasicIsoDateTime, toMinuteOfDay, toZonedDateTime } from './times'

type Rule = Pick<HolidayTemplate, 'dtstart' | 'dtend' | 'duration' | 'rrule' | 'rdate' | 'exdate'> & {
  time_zone?: string | null
}

export interface EventOccurrence {
  start: Temporal.ZonedDateTime
  end: Temporal.ZonedDateTime
}

/** The current or next occurrence of a closure, in the time zone of its event. */
export interface OverrideOccurrence extends EventOccurrence {
  record: ScheduleEventRecord
  /** Whether the closure starts and ends at midnight. */
  isAllDay: boolean
  isInEffect: boolean
}

const DAY = Temporal.Duration.from({ days: 1 })

/** Returns the current or the next occurrence, or `undefined` if there are no more. */
export function findCurrentOrNextOccurrence(
  rule: Rule,
  timeZone: string,
  now: Temporal.Instant = Temporal.Now.instant(),
): EventOccurrence | undefined {
  const eventZone = rule.time_zone || timeZone
  const start = toZonedDateTime(rule.dtstart, eventZone, eventZone)
  const duration = readDuration(rule, start, eventZone)
  // The duration is added to the local time, so that a clock change doesn't move the end.
  const findEnd = (time: Temporal.ZonedDateTime) =>
    time.toPlainDateTime().add(duration).toZonedDateTime(eventZone)
  const isOver = (time: Temporal.ZonedDateTime) =>
    Temporal.Instant.compare(findEnd(time).toInstant(), now) <= 0
  const toOccurrence = (time: Temporal.ZonedDateTime): EventOccurrence => ({
    start: time.withTimeZone(timeZone),
    end: findEnd(time).withTimeZone(timeZone),
  })
  if (!rule.rrule && !rule.rdate) return isOver(start) ? undefined : toOccurrence(start)

  const parseTimes = (text: string | null | undefined) =>
    (text ?? '')
      .split(',')
      .filter(Boolean)
      .map(entry => toZonedDateTime(entry.trim(), eventZone, eventZone))
  const excluded = parseTimes(rule.exdate).map(time => time.epochMilliseconds)
  const isUpcoming = (time: Temporal.ZonedDateTime) =>
    !excluded.includes(time.epochMilliseconds) && !isOver(time)
  const listedTimes = [start, ...parseTimes(rule.rdate)].filter(isUpcoming)
  const repeatedTime = rule.rrule
    ? findNextRepetition(rule.rrule, start, { duration, isUpcoming, now })
    : undefined
  const [next] = [...listedTimes, ...(repeatedTime ? [repeatedTime] : [])].sort(
    Temporal.ZonedDateTime.compare,
  )
  return next && toOccurrence(next)
}

const MAX_EXCLUDED_DATES = 500

function findNextRepetition(
  rrule: string,
  start: Temporal.ZonedDateTime,
  {
    duration,
    isUpcoming,
    now,
  }: {
    duration: Temporal.Duration
    isUpcoming: (time: Temporal.ZonedDateTime) => boolean
    now: Temporal.Instant
  },
): Temporal.ZonedDateTime | undefined {
  const rule = createRule(rrule, start)
  // The search begins one day earlier, because a clock change may have made the occurrence longer.
  let after = now.toZonedDateTimeISO(start.timeZoneId).subtract(duration).subtract(DAY)
  for (let tries = 0; tries < MAX_EXCLUDED_DATES; tries++) {
    const next = rule.next(after)
    if (!next || isUpcoming(next)) return next ?? undefined
    after = next
  }
  return undefined
}

/** Creates a rule that finds the dates of an event. `start` is its beginning in its own time zone. */
export function createRule(
  rrule: string,
  start: Temporal.ZonedDateTime,
): RRuleTemporal<Temporal.ZonedDateTime> {
  return new RRuleTemporal({
    rruleString: `RRULE:${toUtcRule(rrule, start.timeZoneId)}`,
    dtstart: start,
    temporal: Temporal,
  })
}

/** Converts the date after `UNTIL` to UTC. Without a `Z`, it is in the event's time zone. */
function toUtcRule(rrule: string, eventZone: string): string {
  return rrule
    .replace(/^RRULE:/, '')
    .replace(/\bUNTIL=(\d{8})(?:T(\d{6}))?(?=;|$)/, (_end, day: string, time = '235959') => {
      const last = toZonedDateTime(`${day}T${time}`, eventZone, 'UTC')
      return `UNTIL=${formatBasicIsoDateTime(last.toPlainDateTime())}Z`
    })
}

function readDuration(rule: Rule, start: Temporal.ZonedDateTime, eventZone: string): Temporal.Duration {
  try {
    if (rule.duration) return Temporal.Duration.from(rule.duration)
    if (rule.dtend) {
      // Local times are subtracted, so that a clock change doesn't affect the duration.
      const end = toZonedDateTime(rule.dtend, eventZone, eventZone).toPlainDateTime()
      return start.toPlainDateTime().until(end, { largestUnit: 'day' })
    }
  } catch {
    // An event without a readable duration lasts one day.
  }
  return DAY
}

/**
 * Returns the current or next occurrence of a closure. Returns `undefined` for opening hours, and for a closure that is
 * over or can't be read.
 */
export function readCurrentOrNextOverrideOfEvent(
  record: ScheduleEventRecord,
  timeZone: string,
  now: Temporal.Instant = Temporal.Now.instant(),
): OverrideOccurrence | undefined {
  if (isOpeningHoursEvent(record)) return undefined
  return runAndWarnOnReadError(() => {
    const occurrence = findCurrentOrNextOccurrence(record, record.time_zone || timeZone, now)
    if (!occurrence) return undefined
    const { start, end } = occurrence
    return {
      ...occurrence,
      record,
      isAllDay: toMinuteOfDay(start) === 0 && toMinuteOfDay(end) === 0,
      isInEffect: Temporal.Instant.compare(start.toInstant(), now) <= 0,
    }
  })
}

/** Returns the rule of a closure from the given occurrence on: `COUNT` doesn't include earlier ones. */
export function readRemainingRule({ record, start }: OverrideOccurrence): string | null | undefined {
  const { rrule, dtstart } = record
  const count = readRecurrenceCount(rrule)
  if (!rrule || !count) return rrule
  const eventZone = start.timeZoneId
  const earlier = createRule(rrule, toZonedDateTime(dtstart, eventZone, eventZone)).all(
    time => Temporal.ZonedDateTime.compare(time, start) < 0,
  )
  return replaceRuleParts(rrule, { COUNT: String(Math.max(1, count - earlier.length)) })
}

/** The opening hours of one weekday. */
export interface OpeningHoursSlot {
  /** Combines `eventId` and `day`, because an event may have several weekdays. */
  id: string
  eventId: string
  summary: string
  /** 0 is Sunday. */
  day: number
  /** In minutes after midnight. */
  start: number
  /** In minutes after midnight of the same day, so more than 1440 if the hours end on the next day. */
  end: number
}

/** Returns no slots for closures, for hours that are over, and for hours that repeat daily, monthly or yearly. */
export function readOpeningHoursSlots(
  record: ScheduleEventRecord,
  timeZone: string,
  now: Temporal.Instant = Temporal.Now.instant(),
): OpeningHoursSlot[] {
  const slot = readNextSlot(record, timeZone, now)
  const days = readRecurrenceWeekdays(record.rrule)
  if (!slot) return []
  return (days.length < 2 ? [slot.day] : days).map(day => ({ ...slot, id: `${record.id} ${day}`, day }))
}

function readNextSlot(
  record: ScheduleEventRecord,
  timeZone: string,
  now: Temporal.Instant,
): Omit<OpeningHoursSlot, 'id'> | undefined {
  const frequency = readFrequencyName(record.rrule)
  if (!isOpeningHoursEvent(record) || (frequency && frequency !== 'weekly')) return undefined
  return runAndWarnOnReadError(() => {
    // Calculated in UTC, which has no clock changes, so that 2:30 am exists on every Sunday.
    const eventZone = record.time_zone || timeZone
    const toLocalText = (text: string) =>
      eventZone === timeZone && !text.includes('Z')
        ? text
        : formatBasicIsoDateTime(toZonedDateTime(text, eventZone, timeZone).toPlainDateTime())
    const localNow = now.toZonedDateTimeISO(timeZone).toPlainDateTime().toZonedDateTime('UTC').toInstant()
    const rule = {
      ...record,
      dtstart: toLocalText(record.dtstart),
      dtend: record.dtend ? toLocalText(record.dtend) : null,
      rrule: record.rrule?.replace(/(?<=\bUNTIL=)\w+Z/, toLocalText) ?? null,
      time_zone: 'UTC',
    }
    const next = findCurrentOrNextOccurrence(rule, 'UTC', localNow)
    if (!next) return undefined
    const start = toMinuteOfDay(next.start)
    return {
      eventId: record.id,
      summary: record.summary,
      day: next.start.dayOfWeek % 7,
      start,
      end: start + next.start.until(next.end, { largestUnit: 'minute' }).minutes,
    }
  })
}

export function isOpeningHoursEvent({ fbtype }: ScheduleEventRecord): boolean {
  return fbtype.toUpperCase() === 'FREE'
}

/** Returns the result of `read`. If it throws, logs a warning and returns `undefined`. */
export function runAndWarnOnReadError<Result>(read: () => Result): Result | undefined {
  try {
    return read()
  } catch (error) {
    console.warn('An event of a schedule could not be read:', error)
    return undefined
  }
}
