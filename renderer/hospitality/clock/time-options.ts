// The days and times of day that a guest can be woken at, in the words of the page's language.

import { parseDate } from '@internationalized/date'
import { createDateFormat } from '@/core/formats/date-format'

interface Option {
  /** 2027-03-28, or 07:10. */
  value: string
  label: string
}

const DAYS = 7
const MINUTES = 24 * 60
const TYPED_TIME = /^(\d{1,2}):?(\d{2})?\s*([ap]m?)?$/i

/** A week that begins with this day; with names for the first days also their dates, else the weekdays alone. */
export function listDays(
  firstDay: string,
  language: string,
  names?: [today: string, tomorrow: string],
): Option[] {
  const weekday = createDateFormat(language, { weekday: 'short', timeZone: 'UTC' })
  const date = createDateFormat(language, { month: 'short', day: 'numeric', timeZone: 'UTC' })
  return Array.from({ length: DAYS }, (_, index) => {
    const day = parseDate(firstDay).add({ days: index })
    const moment = day.toDate('UTC')
    const name = names?.[index] ?? weekday.format(moment)
    return { value: day.toString(), label: names ? `${name} ${date.format(moment)}` : name }
  })
}

export function listTimes(language: string, stepMinutes = 10): Option[] {
  const time = createDateFormat(language, { hour: 'numeric', minute: '2-digit', timeZone: 'UTC' })
  return Array.from({ length: MINUTES / stepMinutes }, (_, index) => {
    const moment = new Date(index * stepMinutes * 60_000)
    return { value: moment.toISOString().slice(11, 16), label: time.format(moment) }
  })
}

/** "7p" means the evening from 7:00 to 7:50; what is no such time is looked for in the labels. */
export function findTimes(typed: string, times: readonly Option[]): readonly Option[] {
  const [, hour, minutes, half] = TYPED_TIME.exec(typed.trim()) ?? []
  const meant = times.filter(({ value }) => {
    const [hours = 0, minute] = value.split(':').map(Number)
    return (
      (hours % 12 || 12) === Number(hour) &&
      (minutes === undefined || minute === Number(minutes)) &&
      (half === undefined || half.toLowerCase().startsWith('p') === hours >= 12)
    )
  })
  return meant.length > 0 ? meant : times.filter(({ label }) => squeeze(label).includes(squeeze(typed)))
}

/** Some languages write a narrow blank before "PM". */
function squeeze(text: string): string {
  return text.replace(/\s/g, '').toLowerCase()
}
