// The options for the day and the time of a wake-up call, in the language of the page.
import { parseDate } from '@internationalized/date'
import { createDateFormatter } from '@/core/formats/date-formatter'

interface Option {
  /** A date such as "2027-03-28", or a time such as "07:10". */
  value: string
  label: string
}

const DAYS = 7
const MINUTES = 24 * 60
const TYPED_TIME = /^(\d{1,2}):?(\d{2})?\s*([ap]m?)?$/i

/**
 * Returns the options for a week from `firstDay`. With `names` for the first days, the labels contain dates.
 * Otherwise they are only the names of the days.
 */
export function getDayOptions(
  firstDay: string,
  language: string,
  names?: [today: string, tomorrow: string],
): Option[] {
  const weekday = createDateFormatter(language, { weekday: 'short', timeZone: 'UTC' })
  const date = createDateFormatter(language, { month: 'short', day: 'numeric', timeZone: 'UTC' })
  return Array.from({ length: DAYS }, (_, index) => {
    const day = parseDate(firstDay).add({ days: index })
    const moment = day.toDate('UTC')
    const name = names?.[index] ?? weekday.format(moment)
    return { value: day.toString(), label: names ? `${name} ${date.format(moment)}` : name }
  })
}

export function getTimeOptions(language: string, stepMinutes = 10): Option[] {
  const time = createDateFormatter(language, { hour: 'numeric', minute: '2-digit', timeZone: 'UTC' })
  return Array.from({ length: MINUTES / stepMinutes }, (_, index) => {
    const moment = new Date(index * stepMinutes * 60_000)
    return { value: moment.toISOString().slice(11, 16), label: time.format(moment) }
  })
}

/**
 * Finds the times that match the typed text: "7p" matches 7:00 PM to 7:50 PM. If there are none, searches the labels.
 */
export function searchTimeOptions(typed: string, times: readonly Option[]): readonly Option[] {
  const [, hour, minutes, dayPeriod] = TYPED_TIME.exec(typed.trim()) ?? []
  const matches = times.filter(({ value }) => {
    const [hours = 0, minute] = value.split(':').map(Number)
    return (
      (hours % 12 || 12) === Number(hour) &&
      (minutes === undefined || minute === Number(minutes)) &&
      (dayPeriod === undefined || dayPeriod.toLowerCase().startsWith('p') === hours >= 12)
    )
  })
  return matches.length > 0
    ? matches
    : times.filter(({ label }) => removeSpaces(label).includes(removeSpaces(typed)))
}

/** Removes all spaces, since some languages have a narrow space before "PM". */
function removeSpaces(text: string): string {
  return text.replace(/\s/g, '').toLowerCase()
}
