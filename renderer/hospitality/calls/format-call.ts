import { createDateFormatter } from '@/core/formats/date-formatter'

const dateFormat = createDateFormatter('en-US', {
  month: 'short',
  day: 'numeric',
  year: 'numeric',
  hour: 'numeric',
  minute: '2-digit',
  hour12: true,
})

/**
 * Formats a date in the time zone of this computer, such as "Mar 9, 2026, 7:00 AM". Returns invalid dates unchanged.
 */
export function formatCallTime(text: string): string {
  const date = new Date(text)
  return Number.isNaN(date.getTime()) ? text : dateFormat.format(date)
}

/** Formats a duration, such as "45s", "3m 5s", "3m" or "2h 4m". */
export function formatCompactDuration(seconds: number): string {
  const [hours, minutes, rest] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60]
  if (hours > 0) return minutes > 0 ? `${hours}h ${minutes}m` : `${hours}h`
  if (minutes > 0) return rest > 0 ? `${minutes}m ${rest}s` : `${minutes}m`
  return `${rest}s`
}
