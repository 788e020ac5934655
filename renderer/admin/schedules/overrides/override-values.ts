// Converts closures between stored events and the values of the form.
import { Temporal } from 'temporal-polyfill'
import type { HolidayTemplate, ScheduleEventFields, ScheduleEventRecord } from '@/core/service/schedules'
import {
  buildRRuleFromRecurrenceForm,
  getStartDateParts,
  NO_RECURRENCE,
  parseRRuleToRecurrenceForm,
  type RecurrenceForm,
} from '../events/recurrence'
import { type OverrideOccurrence, readRemainingRule } from '../events/schedule-event'
import { formatBasicIsoDateTime, replaceTimes, toMinuteOfDay } from '../events/times'

export interface OverrideFormValues {
  name: string
  isMultiple: boolean
  /** Dates have the format `2027-03-01`, times `17:30`. */
  startDate: string
  endDate: string
  isAllDay: boolean
  startTime: string
  endTime: string
  repeat: RecurrenceForm
  routing: 'CLOSED' | 'HOLIDAY'
}

export const DEFAULT_CLOSURE_TIMES = { startTime: '00:00', endTime: '23:59' }

export function createNewOverrideFormValues(startDate: string): OverrideFormValues {
  return {
    name: '',
    isMultiple: false,
    startDate,
    endDate: '',
    isAllDay: true,
    startTime: '',
    endTime: '',
    repeat: NO_RECURRENCE,
    routing: 'CLOSED',
  }
}

export function toOverrideFormValues(event: OverrideOccurrence, timeZone: string): OverrideFormValues {
  const { record, start, end, isAllDay } = event
  const startDate = start.toPlainDate()
  // A whole day ends at midnight, which belongs to the next day.
  const endDate = isAllDay ? end.toPlainDate().subtract({ days: 1 }) : end.toPlainDate()
  const isMultiple = Temporal.PlainDate.compare(endDate, startDate) > 0
  const toText = (time: Temporal.ZonedDateTime) => time.toPlainTime().toString({ smallestUnit: 'minute' })
  return {
    name: record.summary,
    isMultiple,
    startDate: startDate.toString(),
    endDate: isMultiple ? endDate.toString() : '',
    isAllDay,
    startTime: isAllDay ? '' : toText(start),
    endTime: isAllDay ? '' : toText(end),
    repeat:
      parseRRuleToRecurrenceForm(readRemainingRule(event), startDate.toString(), timeZone) ?? NO_RECURRENCE,
    routing: record.switchboard_routing.toUpperCase() === 'HOLIDAY' ? 'HOLIDAY' : 'CLOSED',
  }
}

/** Returns whether the form can't express the repetition, which then stays as it is. */
export function isUneditableRecurrence(
  event: OverrideOccurrence,
  template: HolidayTemplate | undefined,
  timeZone: string,
): boolean {
  const { record, start } = event
  if (hasLists(record) || (template && hasLists(template))) return true
  return !parseRRuleToRecurrenceForm(record.rrule, start.toPlainDate().toString(), timeZone)
}

function hasLists({ rdate, exdate }: Pick<HolidayTemplate, 'rdate' | 'exdate'>): boolean {
  return Boolean(rdate || exdate)
}

/** Finds the template of a holiday by its name, or else by its first date among the templates with listed dates. */
export function findHolidayTemplateForEvent(
  record: ScheduleEventRecord,
  templates: readonly HolidayTemplate[],
): HolidayTemplate | undefined {
  if (record.switchboard_routing.toUpperCase() !== 'HOLIDAY') return undefined
  const normalize = (text: string) => text.trim().toLowerCase()
  const toDay = (text: string) => text.replaceAll('-', '').slice(0, 8)
  return (
    templates.find(({ summary }) => summary && normalize(summary) === normalize(record.summary)) ??
    templates.find(template => hasLists(template) && toDay(template.dtstart) === toDay(record.dtstart))
  )
}

/**
 * Returns the start and the exclusive end of the first occurrence, or `undefined` if a value is missing. A weekly closure
 * begins on the first of its weekdays, because the date on which an event begins always belongs to it.
 */
export function getOverridePeriod(
  values: OverrideFormValues,
): { start: Temporal.PlainDateTime; end: Temporal.PlainDateTime } | undefined {
  const { startDate, endDate, startTime, endTime, isMultiple, isAllDay, repeat } = values
  const lastDate = isMultiple ? endDate : startDate
  if (!startDate || !lastDate || (!isAllDay && !(startTime && endTime))) return undefined
  const { weekday } = getStartDateParts(startDate)
  const [days = 0] = repeat.weekdays?.map(day => (day - weekday + 7) % 7).sort() ?? []
  const toDateTime = (date: string, time?: string) =>
    Temporal.PlainDate.from(date)
      .add({ days })
      .toPlainDateTime(time && !isAllDay ? time : undefined)
  return {
    start: toDateTime(startDate, startTime),
    end: isAllDay ? toDateTime(lastDate).add({ days: 1 }) : toDateTime(lastDate, endTime),
  }
}

/** `storedRecurrence` is the unchanged repetition of an event whose repetition the form can't express. */
export function buildOverrideEventPayload(
  values: OverrideFormValues,
  timeZone: string,
  storedRecurrence?: Pick<HolidayTemplate, 'rrule' | 'rdate' | 'exdate'>,
): ScheduleEventFields {
  const period = getOverridePeriod(values)
  if (!period) throw new Error('The closure has no beginning or no end.')
  const { start, end } = period
  const rrule = buildRRuleFromRecurrenceForm(values.repeat, values.startDate, timeZone)
  const replaceListedTimes = (list: string | null | undefined) =>
    list ? replaceTimes(list, toMinuteOfDay(start), timeZone) : null
  return {
    summary: values.name.trim(),
    dtstart: formatBasicIsoDateTime(start),
    dtend: formatBasicIsoDateTime(end),
    duration: start.until(end, { largestUnit: 'day' }).toString(),
    ...(storedRecurrence
      ? {
          rrule: storedRecurrence.rrule ?? null,
          rdate: replaceListedTimes(storedRecurrence.rdate),
          exdate: replaceListedTimes(storedRecurrence.exdate),
        }
      : rrule && { rrule }),
    fbtype: 'BUSY-UNAVAILABLE',
    switchboard_routing: values.routing,
    time_zone: timeZone,
  }
}

/**
 * Returns only the changed fields, because a colleague may have changed the others. The dates and the repetition belong
 * together: if one of them was changed, the closure begins with the occurrence that was shown.
 */
export function pickOverrideChanges(
  payload: ScheduleEventFields,
  changes: Partial<OverrideFormValues>,
): ScheduleEventFields {
  const { summary = '', switchboard_routing = 'CLOSED', fbtype = 'BUSY-UNAVAILABLE', ...times } = payload
  const { name, routing, ...timeChanges } = changes
  return {
    ...(name !== undefined && { summary }),
    ...(routing !== undefined && { switchboard_routing }),
    // Only an explicit null clears the stored rule.
    ...(Object.keys(timeChanges).length > 0 && { rrule: null, ...times }),
    fbtype,
  }
}
