// Converts between the iCalendar rule of an event and the values of the form that edits it.
import { Temporal } from 'temporal-polyfill'
import { formatBasicIsoDateTime, toZonedDateTime } from './times'

const WEEKDAYS: readonly string[] = ['SU', 'MO', 'TU', 'WE', 'TH', 'FR', 'SA']

export type RecurrenceFrequency = 'NONE' | 'DAILY' | 'WEEKLY' | 'MONTHLY' | 'YEARLY'

export interface RecurrenceForm {
  frequency: RecurrenceFrequency
  interval: number
  /** The selected days of a weekly event, where 0 is Sunday. Undefined if it repeats on the weekday of its start. */
  weekdays: number[] | undefined
  /** The first day of the week in the rules of other programs, such as `SU`. Every second week depends on it. */
  weekStart?: string | undefined
  /** Whether monthly and yearly events repeat on the start's date, or on its weekday, such as the second Monday. */
  pattern: 'SPECIFIC_DATE' | 'NTH_WEEKDAY'
  end: { type: 'NEVER' } | { type: 'AFTER'; count: number } | { type: 'ON_DATE'; date: string }
}

export const NO_RECURRENCE: RecurrenceForm = {
  frequency: 'NONE',
  interval: 1,
  weekdays: undefined,
  pattern: 'SPECIFIC_DATE',
  end: { type: 'NEVER' },
}

/** Returns the parts of the start date that monthly and yearly rules use. Weekday 0 is Sunday. */
export function getStartDateParts(start: string) {
  const { day, month, dayOfWeek } = Temporal.PlainDate.from(start)
  return { day, month, weekday: dayOfWeek % 7, nth: Math.ceil(day / 7) }
}

export function buildRRuleFromRecurrenceForm(
  form: RecurrenceForm,
  start: string,
  timeZone: string,
): string | null {
  if (form.frequency === 'NONE') return null
  const parts = [`FREQ=${form.frequency}`, `INTERVAL=${form.interval || 1}`]
  const { day, month, weekday, nth } = getStartDateParts(start)
  if (form.frequency === 'WEEKLY') {
    parts.push(`BYDAY=${formatWeekdays(form.weekdays ?? [weekday])}`)
    if (form.weekStart) parts.push(`WKST=${form.weekStart}`)
  }
  if (form.frequency === 'YEARLY') parts.push(`BYMONTH=${month}`)
  if (form.frequency === 'MONTHLY' || form.frequency === 'YEARLY') {
    if (form.pattern === 'SPECIFIC_DATE') parts.push(`BYMONTHDAY=${day}`)
    else parts.push(`BYSETPOS=${nth}`, `BYDAY=${WEEKDAYS[weekday]}`)
  }
  if (form.end.type === 'AFTER') parts.push(`COUNT=${form.end.count}`)
  if (form.end.type === 'ON_DATE') {
    parts.push(`UNTIL=${formatUntil(Temporal.PlainDate.from(form.end.date), timeZone)}`)
  }
  return parts.join(';')
}

/** Returns the value of `UNTIL` for a rule whose last date is `date`. */
export function formatUntil(date: Temporal.PlainDate, timeZone: string): string {
  const last = date.toZonedDateTime({ timeZone, plainTime: '23:59:59' })
  return last.toInstant().toString({ smallestUnit: 'second' }).replace(/[-:]/g, '')
}

/** Returns `undefined` for a rule that the form can't express, such as the last Monday of May. */
export function parseRRuleToRecurrenceForm(
  rule: string | null | undefined,
  start: string,
  timeZone: string,
): RecurrenceForm | undefined {
  if (!rule) return NO_RECURRENCE
  const parts = parseRuleParts(rule)
  const frequency = FREQUENCIES.find(name => name === parts.get('FREQ'))
  if (!frequency) return undefined
  const { weekday } = getStartDateParts(start)
  const days = parts.get('BYDAY')?.split(',') ?? []
  const hasOtherDays = frequency === 'WEEKLY' && days.some(name => name !== WEEKDAYS[weekday])
  const form: RecurrenceForm = {
    frequency,
    interval: Number(parts.get('INTERVAL') ?? 1),
    weekdays: hasOtherDays ? days.map(name => WEEKDAYS.indexOf(name)).sort() : undefined,
    weekStart: parts.get('WKST'),
    pattern: days.length > 0 && frequency !== 'WEEKLY' ? 'NTH_WEEKDAY' : 'SPECIFIC_DATE',
    end: parseRecurrenceEnd(parts, timeZone),
  }
  return isSameRule(rule, buildRRuleFromRecurrenceForm(form, start, timeZone) ?? '', start) ? form : undefined
}

const FREQUENCIES = ['DAILY', 'WEEKLY', 'MONTHLY', 'YEARLY'] as const

function parseRuleParts(rule: string): Map<string, string> {
  return new Map(
    rule
      .replace(/^RRULE:/, '')
      .split(';')
      .filter(Boolean)
      .map((part): [string, string] => {
        const [name = '', value = ''] = part.toUpperCase().split('=')
        return [name, value]
      }),
  )
}

function parseRecurrenceEnd(parts: Map<string, string>, timeZone: string): RecurrenceForm['end'] {
  const count = parts.get('COUNT')
  if (count) return { type: 'AFTER', count: Number(count) }
  const until = parts.get('UNTIL')
  if (!until) return { type: 'NEVER' }
  return { type: 'ON_DATE', date: toZonedDateTime(until, timeZone, timeZone).toPlainDate().toString() }
}

/** Ignores parts that can be derived from `start`, the notation of weekdays, and the date after `UNTIL`. */
function isSameRule(rule: string, other: string, start: string): boolean {
  const { day, month, weekday } = getStartDateParts(start)
  const normalize = (text: string) => {
    const parts = parseRuleParts(text)
    const nth = /^(\d)([A-Z]{2})$/.exec(parts.get('BYDAY') ?? '')
    if (nth) parts.set('BYSETPOS', nth[1] ?? '').set('BYDAY', nth[2] ?? '')
    const frequency = parts.get('FREQ')
    if (frequency === 'YEARLY' && !parts.has('BYMONTH')) parts.set('BYMONTH', String(month))
    if (frequency === 'WEEKLY' && !parts.has('BYDAY')) parts.set('BYDAY', WEEKDAYS[weekday] ?? '')
    const isOnDay = (frequency === 'MONTHLY' || frequency === 'YEARLY') && !parts.has('BYDAY')
    if (isOnDay && !parts.has('BYMONTHDAY')) parts.set('BYMONTHDAY', String(day))
    if (!parts.has('INTERVAL')) parts.set('INTERVAL', '1')
    if (parts.has('BYDAY')) parts.set('BYDAY', (parts.get('BYDAY') ?? '').split(',').sort().join())
    parts.delete('WKST')
    if (parts.has('UNTIL')) parts.set('UNTIL', 'some day')
    return JSON.stringify([...parts].sort())
  }
  return normalize(rule) === normalize(other)
}

/** Returns the weekdays that a rule lists. 0 is Sunday. */
export function readRecurrenceWeekdays(rule: string | null | undefined): number[] {
  const names = parseRuleParts(rule ?? '').get('BYDAY') ?? ''
  return names
    .split(',')
    .map(name => WEEKDAYS.indexOf(name))
    .filter(day => day !== -1)
}

/** Returns the value of `BYDAY` for these weekdays. */
export function formatWeekdays(days: readonly number[]): string {
  return days.map(day => WEEKDAYS[day]).join()
}

export function hasRulePart(rule: string, name: string): boolean {
  return parseRuleParts(rule).has(name)
}

/** Replaces or adds parts of a rule, such as `UNTIL`. `undefined` removes a part. */
export function replaceRuleParts(rule: string, changes: Record<string, string | undefined>): string {
  return Object.entries({ ...Object.fromEntries(parseRuleParts(rule)), ...changes })
    .flatMap(([name, value]) => (value === undefined ? [] : `${name}=${value}`))
    .join(';')
}

/** Moves the end of a rule to another time zone, where it has the same local time. */
export function moveRecurrenceEnd(rule: string, oldTimeZone: string, newTimeZone: string): string {
  return rule.replace(/(?<=\bUNTIL=)\w+Z/, text => {
    const end = toZonedDateTime(text, oldTimeZone, oldTimeZone).toPlainDateTime().toZonedDateTime(newTimeZone)
    return `${formatBasicIsoDateTime(end.withTimeZone('UTC').toPlainDateTime())}Z`
  })
}

/** Returns the number of occurrences after which a rule ends, or `undefined` if it has another end or none. */
export function readRecurrenceCount(rule: string | null | undefined): number | undefined {
  return Number(parseRuleParts(rule ?? '').get('COUNT')) || undefined
}

const FREQUENCY_TEXTS = { DAILY: 'daily', WEEKLY: 'weekly', MONTHLY: 'monthly', YEARLY: 'yearly' } as const

/** Returns the frequency as translation keys contain it, such as `weekly`. */
export function readFrequencyName(
  rule: string | null | undefined,
): (typeof FREQUENCY_TEXTS)[keyof typeof FREQUENCY_TEXTS] | undefined {
  const frequency = FREQUENCIES.find(name => name === parseRuleParts(rule ?? '').get('FREQ'))
  return frequency && FREQUENCY_TEXTS[frequency]
}
