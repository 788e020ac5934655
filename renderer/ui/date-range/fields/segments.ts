// Dates and times are typed in segments, such as the month or the minutes. Each segment has its typed text and a rule
// for the numbers that it accepts.
import { CalendarDate, type CalendarDateTime, Time } from '@internationalized/date'
import { getMaxInputYear } from '@/core/formats/dates'

export interface DateSegments {
  month: string
  day: string
  year: string
}

export interface TimeSegments {
  hours: string
  minutes: string
  meridiem: 'AM' | 'PM' | ''
}

export interface DateTimeSegmentRule {
  digits: number
  min: number
  max: number
  /** A first digit from this one on completes the segment. For example, the month 3 can only be March. */
  completeFrom: number
}

export const DATE_TIME_SEGMENT_RULES = {
  month: { digits: 2, min: 1, max: 12, completeFrom: 2 },
  day: { digits: 2, min: 1, max: 31, completeFrom: 4 },
  year: {
    digits: 4,
    min: 2000,
    // Computed on each access, because the app can stay open over New Year.
    get max() {
      return getMaxInputYear()
    },
    completeFrom: Number.POSITIVE_INFINITY,
  },
  hours: { digits: 2, min: 1, max: 12, completeFrom: 2 },
  minutes: { digits: 2, min: 0, max: 59, completeFrom: 6 },
} satisfies Record<string, DateTimeSegmentRule>

/** Returns the new text of a segment after the user has typed, or undefined if the typed text is invalid. */
export function normalizeSegmentInput(rule: DateTimeSegmentRule, text: string): string | undefined {
  if (!/^\d*$/.test(text) || text.length > rule.digits) return undefined
  return text.length === rule.digits || Number(text) >= rule.completeFrom ? completeSegment(rule, text) : text
}

/** Returns the text of a segment after the user has left it. A year stays incomplete, as the full one is unknown. */
export function padSegmentOnBlur(rule: DateTimeSegmentRule, text: string): string {
  return text.length === 1 && rule.digits === 2 ? completeSegment(rule, text) : text
}

function completeSegment({ digits, min, max }: DateTimeSegmentRule, text: string): string {
  return padTwoDigits(Math.min(Math.max(Number(text), min), max), digits)
}

function padTwoDigits(value: number, digits = 2): string {
  return String(value).padStart(digits, '0')
}

export function toDateSegments(date: CalendarDate | CalendarDateTime | undefined): DateSegments {
  if (!date) return { month: '', day: '', year: '' }
  return { month: padTwoDigits(date.month), day: padTwoDigits(date.day), year: String(date.year) }
}

export function toTimeSegments(time: CalendarDateTime | undefined): TimeSegments {
  if (!time) return { hours: '', minutes: '', meridiem: '' }
  const { hour, minute } = time
  return {
    hours: padTwoDigits(hour % 12 || 12),
    minutes: padTwoDigits(minute),
    meridiem: hour < 12 ? 'AM' : 'PM',
  }
}

/** Returns whether the date is complete, or will be once the user leaves the segment. */
export function isDateComplete({ month, day, year }: DateSegments): boolean {
  return Boolean(month && day) && year.length === 4
}

/** Returns undefined if the date is incomplete. 30 February becomes the last day of that month. */
export function parseDateFromSegments({ month, day, year }: DateSegments): CalendarDate | undefined {
  if (month.length < 2 || day.length < 2 || year.length < 4) return undefined
  return new CalendarDate(Number(year), Number(month), Number(day))
}

/** Returns undefined if the time is incomplete. */
export function parseTimeFromSegments({ hours, minutes, meridiem }: TimeSegments): Time | undefined {
  if (hours.length < 2 || minutes.length < 2) return undefined
  return new Time((Number(hours) % 12) + (meridiem === 'PM' ? 12 : 0), Number(minutes))
}
