/*
 * Compares the clock formats side by side for the same seconds, then covers input in milliseconds
 * and the shortening of finished clocks.
 */
import { expect, it } from 'vitest'
import {
  formatDuration,
  formatMillisecondsClock,
  formatMinutesSeconds,
  formatSecondsClock,
  trimClockLeadingZeros,
} from './durations'

// 59.6 shows the difference in rounding: only the middle format goes up to 1:00. `NaN` counts as
// zero.
it.each([
  [0, '0:00', '0:00', '00:00'],
  [5, '0:05', '0:05', '00:05'],
  [59.6, '0:59', '1:00', '00:59'],
  [75, '1:15', '1:15', '01:15'],
  [3600, '1:00:00', '60:00', '01:00:00'],
  [3725, '1:02:05', '62:05', '01:02:05'],
  [360_000, '100:00:00', '6000:00', '100:00:00'],
  [Number.NaN, '0:00', '0:00', '00:00'],
])('formats %d seconds', (seconds, duration, minutes, clock) => {
  expect([formatDuration(seconds), formatMinutesSeconds(seconds), formatSecondsClock(seconds)]).toEqual([
    duration,
    minutes,
    clock,
  ])
})

// 307900 ms are 307.9 s, cut to 307, which is 5 minutes and 7 seconds.
it.each([
  [undefined, '00:00'],
  ['307900', '05:07'],
])('formats %s milliseconds', (milliseconds, clock) => {
  expect(formatMillisecondsClock(milliseconds)).toBe(clock)
})

// At least one digit of the minutes stays, so `00:07` keeps a zero.
it.each([
  ['00:05:07', '5:07'],
  ['00:00:07', '0:07'],
  ['00:07', '0:07'],
  ['10:00:00', '10:00:00'],
])('shortens %s', (clock, short) => {
  expect(trimClockLeadingZeros(clock)).toBe(short)
})
