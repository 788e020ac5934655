// Formats durations. Fractions of a second are dropped, except in `formatMinutesSeconds`, which rounds.

export const TimeConstants = {
  secsOfMin: 60,
  minsOfHour: 60,
  minsOfDay: 24 * 60,
  minsOfWeek: 7 * 24 * 60,
  daysOfWeek: 7,
  dayInMilliseconds: 24 * 60 * 60_000,
} as const

/** Returns `0:05`, `1:15` or `1:00:00`. */
export function formatDuration(seconds: number): string {
  return trimClockLeadingZeros(formatSecondsClock(seconds))
}

/** Returns `1:00` for 59.6 seconds, and `75:00` for an hour and a quarter. */
export function formatMinutesSeconds(seconds: number): string {
  const { hours, minutes, remainingSeconds } = splitSeconds(Math.round(seconds))
  return `${hours * 60 + minutes}:${pad(remainingSeconds)}`
}

/** Returns `00:05`, `01:15` or `01:00:00`. */
export function formatSecondsClock(seconds: number): string {
  const { hours, minutes, remainingSeconds } = splitSeconds(seconds)
  return [...(hours > 0 ? [hours] : []), minutes, remainingSeconds].map(pad).join(':')
}

export function formatMillisecondsClock(milliseconds: number | string | null | undefined): string {
  return formatSecondsClock(Number(milliseconds ?? 0) / 1000)
}

/** Shortens `00:05:07` to `5:07`, and `00:00:07` to `0:07`. */
export function trimClockLeadingZeros(clock: string): string {
  return clock.replace(/^(?:00:)+(?=\d+:\d+)/, '').replace(/^0+(?=\d)/, '')
}

function splitSeconds(seconds: number) {
  const totalSeconds = Math.max(0, Math.trunc(seconds) || 0)
  return {
    hours: Math.trunc(totalSeconds / 3600),
    minutes: Math.trunc(totalSeconds / 60) % 60,
    remainingSeconds: totalSeconds % 60,
  }
}

function pad(part: number): string {
  return String(part).padStart(2, '0')
}
