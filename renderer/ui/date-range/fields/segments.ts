// A date and a time of day are typed in pieces. Each piece holds the text typed so far, with a rule of its own for
// what it takes.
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

export interface SegmentRule {
  digits: number
  min: number
  max: number
  /** From this digit on no second one can follow: a 3 is the whole month. */
  wholeFrom: number
}

export const SEGMENT_RULES = {
  month: { digits: 2, min: 1, max: 12, wholeFrom: 2 },
  day: { digits: 2, min: 1, max: 31, wholeFrom: 4 },
  year: {
    digits: 4,
    min: 2000,
    // Asked each time: the app stays open over New Year.
    get max() {
      return getMaxInputYear()
    },
    wholeFrom: Number.POSITIVE_INFINITY,
  },
  hours: { digits: 2, min: 1, max: 12, wholeFrom: 2 },
  minutes: { digits: 2, min: 0, max: 59, wholeFrom: 6 },
} satisfies Record<string, SegmentRule>

/** What a segment holds once this text is typed into it; nothing where it refuses the text. */
export function typeSegment(rule: SegmentRule, text: string): string | undefined {
  if (!/^\d*$/.test(text) || text.length > rule.digits) return undefined
  return text.length === rule.digits || Number(text) >= rule.wholeFrom ? completeSegment(rule, text) : text
}

/** What it holds once the user has left it. Half a year stays half: nobody can tell which one was meant. */
export function leaveSegment(rule: SegmentRule, text: string): string {
  return text.length === 1 && rule.digits === 2 ? completeSegment(rule, text) : text
}

function completeSegment({ digits, min, max }: SegmentRule, text: string): string {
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

/** Whole, or will be once the user has left the segment. */
export function isDateTyped({ month, day, year }: DateSegments): boolean {
  return Boolean(month && day) && year.length === 4
}

/** Nothing until the date is whole; 30 February is the last day of that month. */
export function readDate({ month, day, year }: DateSegments): CalendarDate | undefined {
  if (month.length < 2 || day.length < 2 || year.length < 4) return undefined
  return new CalendarDate(Number(year), Number(month), Number(day))
}

/** Nothing until the time is whole. */
export function readTime({ hours, minutes, meridiem }: TimeSegments): Time | undefined {
  if (hours.length < 2 || minutes.length < 2) return undefined
  return new Time((Number(hours) % 12) + (meridiem === 'PM' ? 12 : 0), Number(minutes))
}
