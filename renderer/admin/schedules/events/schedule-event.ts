// The events of a schedule as screens show them: weekly hours by their weekday, closures by their next occurrence.
import { RRuleTemporal } from 'rrule-temporal'
import { Temporal } from 'temporal-polyfill'
import { getChangedFields } from '@/core/formats/deep-equal'
import type { HolidayTemplate, ScheduleEventChange, ScheduleEventRecord } from '@/core/service/schedules'
import { readFrequency, readWeekdays, repeatOnWeekdays } from './recurrence'
import { toBasicText, toMinutes, toZonedDateTime } from './times'

type Rule = Pick<HolidayTemplate, 'dtstart' | 'dtend' | 'duration' | 'rrule' | 'rdate' | 'exdate'> & {
  time_zone?: string | null
}

export interface Occurrence {
  start: Temporal.ZonedDateTime
  end: Temporal.ZonedDateTime
}

/** A closure, on the clocks of the zone that it was made for. */
export interface Override extends Occurrence {
  record: ScheduleEventRecord
  /** From midnight to midnight. */
  isAllDay: boolean
  isInEffect: boolean
}

const DAY = Temporal.Duration.from({ days: 1 })

/** The one in effect, or else the next one; nothing once there will be no more. */
export function findNextOccurrence(
  rule: Rule,
  timeZone: string,
  now: Temporal.Instant = Temporal.Now.instant(),
): Occurrence | undefined {
  const eventZone = rule.time_zone || timeZone
  const start = toZonedDateTime(rule.dtstart, eventZone, eventZone)
  const duration = readDuration(rule, start, eventZone)
  // By the clock: what closes until nine does so on the day on which the clocks are changed as well.
  const findEnd = (time: Temporal.ZonedDateTime) =>
    time.toPlainDateTime().add(duration).toZonedDateTime(eventZone)
  const isOver = (time: Temporal.ZonedDateTime) =>
    Temporal.Instant.compare(findEnd(time).toInstant(), now) <= 0
  const toOccurrence = (time: Temporal.ZonedDateTime): Occurrence => ({
    start: time.withTimeZone(timeZone),
    end: findEnd(time).withTimeZone(timeZone),
  })
  if (!rule.rrule && !rule.rdate) return isOver(start) ? undefined : toOccurrence(start)

  const readList = (text: string | null | undefined) =>
    (text ?? '')
      .split(',')
      .filter(Boolean)
      .map(entry => toZonedDateTime(entry.trim(), eventZone, eventZone))
  const excluded = readList(rule.exdate).map(time => time.epochMilliseconds)
  const isToCome = (time: Temporal.ZonedDateTime) =>
    !excluded.includes(time.epochMilliseconds) && !isOver(time)
  const listed = [start, ...readList(rule.rdate)].filter(isToCome)
  const repeated = rule.rrule ? findRepeated(rule.rrule, start, { duration, isToCome, now }) : undefined
  const [next] = [...listed, ...(repeated ? [repeated] : [])].sort(Temporal.ZonedDateTime.compare)
  return next && toOccurrence(next)
}

const MOST_EXCEPTIONS = 500

function findRepeated(
  rrule: string,
  start: Temporal.ZonedDateTime,
  {
    duration,
    isToCome,
    now,
  }: {
    duration: Temporal.Duration
    isToCome: (time: Temporal.ZonedDateTime) => boolean
    now: Temporal.Instant
  },
): Temporal.ZonedDateTime | undefined {
  const rule = new RRuleTemporal({
    rruleString: `RRULE:${toReadableRule(rrule, start.timeZoneId)}`,
    dtstart: start,
    temporal: Temporal,
  })
  // A day more: a change of the clocks may have made it longer.
  let after = now.toZonedDateTimeISO(start.timeZoneId).subtract(duration).subtract(DAY)
  for (let tries = 0; tries < MOST_EXCEPTIONS; tries++) {
    const next = rule.next(after)
    if (!next || isToCome(next)) return next ?? undefined
    after = next
  }
  return undefined
}

/** What ends on a day, or at the time of a clock, does so in its own zone: only instants are read otherwise. */
function toReadableRule(rrule: string, eventZone: string): string {
  return rrule
    .replace(/^RRULE:/, '')
    .replace(/\bUNTIL=(\d{8})(?:T(\d{6}))?(?=;|$)/, (_end, day: string, time = '235959') => {
      const last = toZonedDateTime(`${day}T${time}`, eventZone, 'UTC')
      return `UNTIL=${toBasicText(last.toPlainDateTime())}Z`
    })
}

function readDuration(rule: Rule, start: Temporal.ZonedDateTime, eventZone: string): Temporal.Duration {
  try {
    if (rule.duration) return Temporal.Duration.from(rule.duration)
    if (rule.dtend) {
      // By the clock: a night in which it is changed is as long as any other.
      const end = toZonedDateTime(rule.dtend, eventZone, eventZone).toPlainDateTime()
      return start.toPlainDateTime().until(end, { largestUnit: 'day' })
    }
  } catch {
    // Without a length that can be read it lasts for a day.
  }
  return DAY
}

/** Nothing for opening hours, and for a closure that is over or can't be read. */
export function readOverride(
  record: ScheduleEventRecord,
  timeZone: string,
  now: Temporal.Instant = Temporal.Now.instant(),
): Override | undefined {
  if (isOpening(record)) return undefined
  return tryToRead(() => {
    const occurrence = findNextOccurrence(record, record.time_zone || timeZone, now)
    if (!occurrence) return undefined
    const { start, end } = occurrence
    return {
      ...occurrence,
      record,
      isAllDay: toMinutes(start) === 0 && toMinutes(end) === 0,
      isInEffect: Temporal.Instant.compare(start.toInstant(), now) <= 0,
    }
  })
}

/** Opening hours of one weekday. */
export interface WeeklySlot {
  /** The event's, with the day where that has several. */
  id: string
  summary: string
  /** 0 is Sunday. */
  day: number
  /** In minutes of the day. */
  start: number
  /** Beyond 24 hours where it goes on past midnight. */
  end: number
}

/** None for a closure, and for opening hours that are over or don't come each week. */
export function readWeeklySlots(
  record: ScheduleEventRecord,
  timeZone: string,
  now: Temporal.Instant = Temporal.Now.instant(),
): WeeklySlot[] {
  const slot = readNextSlot(record, timeZone, now)
  const days = readWeekdays(record.rrule)
  if (!slot || days.length < 2) return slot ? [slot] : []
  return days.map(day => ({ ...slot, id: `${slot.id} ${day}`, day }))
}

/** The event that a slot belongs to, and on which other days it has the same hours. */
export function findHours(records: readonly ScheduleEventRecord[], slotId: string, timeZone: string) {
  for (const record of records) {
    const slots = readWeeklySlots(record, timeZone)
    const slot = slots.find(({ id }) => id === slotId)
    if (slot) return { eventId: record.id, slot, others: slots.filter(other => other !== slot) }
  }
  return undefined
}

function readNextSlot(
  record: ScheduleEventRecord,
  timeZone: string,
  now: Temporal.Instant,
): WeeklySlot | undefined {
  const frequency = readFrequency(record.rrule)
  if (!isOpening(record) || (frequency && frequency !== 'weekly')) return undefined
  return tryToRead(() => {
    // As if clocks were never changed: half past two is a time of each Sunday.
    const ownZone = record.time_zone || timeZone
    const toClock = (text: string) =>
      ownZone === timeZone && !text.includes('Z')
        ? text
        : toBasicText(toZonedDateTime(text, ownZone, timeZone).toPlainDateTime())
    const clock = now.toZonedDateTimeISO(timeZone).toPlainDateTime().toZonedDateTime('UTC').toInstant()
    const rule = {
      ...record,
      dtstart: toClock(record.dtstart),
      dtend: record.dtend ? toClock(record.dtend) : null,
      time_zone: 'UTC',
    }
    const next = findNextOccurrence(rule, 'UTC', clock)
    if (!next) return undefined
    const start = toMinutes(next.start)
    return {
      id: record.id,
      summary: record.summary,
      day: next.start.dayOfWeek % 7,
      start,
      end: start + next.start.until(next.end, { largestUnit: 'minute' }).minutes,
    }
  })
}

export function isOpening({ fbtype }: ScheduleEventRecord): boolean {
  return fbtype.toUpperCase() === 'FREE'
}

export function tryToRead<Result>(read: () => Result): Result | undefined {
  try {
    return read()
  } catch (error) {
    console.warn('An event of a schedule could not be read:', error)
    return undefined
  }
}

export type SlotTimes = Pick<WeeklySlot, 'day' | 'start' | 'end'>

/** What nobody has touched here stays as a colleague may have changed it meanwhile. */
export function mergeTimes(chosen: SlotTimes, shown: SlotTimes, stored: SlotTimes = shown): SlotTimes {
  const merged = { ...stored, ...getChangedFields(shown, chosen) }
  return merged.start < merged.end ? merged : chosen
}

/** From this week on, each week. */
export function buildWeeklyHoursEvent({ day, start, end }: SlotTimes, timeZone: string): ScheduleEventChange {
  const today = Temporal.Now.plainDateISO(timeZone)
  const midnight = today
    .subtract({ days: today.dayOfWeek % 7 })
    .add({ days: day })
    .toPlainDateTime()
  const from = midnight.add({ minutes: start })
  return {
    summary: 'Open',
    dtstart: toBasicText(from),
    dtend: toBasicText(midnight.add({ minutes: end })),
    duration: Temporal.Duration.from({ minutes: end - start })
      .round({ largestUnit: 'hour' })
      .toString(),
    rrule: 'FREQ=WEEKLY',
    fbtype: 'FREE',
    switchboard_routing: 'OPEN',
    ui_component: 'WEEKLY_HOURS',
    time_zone: timeZone,
  }
}

/** What an event becomes that keeps its hours on these days only; nothing where there are none. */
export function buildRemainingHours(
  slots: readonly SlotTimes[],
  timeZone: string,
): ScheduleEventChange | undefined {
  const [first] = slots
  if (!first) return undefined
  const { summary: _, ...event } = buildWeeklyHoursEvent(first, timeZone)
  return { ...event, rrule: repeatOnWeekdays(slots.map(({ day }) => day)) }
}
