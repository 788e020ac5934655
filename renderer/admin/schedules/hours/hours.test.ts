/*
 * Checks the arithmetic of the weekly hours editor with plain numbers, in minutes from midnight,
 * so no component has to be rendered.
 */
import { expect, it } from 'vitest'
import { getHoursAfterDrag, getHoursBetweenPositions } from './calendar-drag'
import { findNextWeeklySlot } from './next-slot'

// In the third case an hour's break would lead to 1470, so the start falls back to 1410 + 15 and
// the end is cut off at 1440.
it.each([
  [[], { start: 540, end: 1020 }],
  [[1020], { start: 1080, end: 1140 }],
  [[1410], { start: 1425, end: 1440 }],
  [[1425], undefined],
  [[1440, 600], undefined],
])('suggests the next hours for a day whose hours end at %j', (ends, expected) => {
  expect(findNextWeeklySlot(ends.map(end => ({ end })))).toEqual(expected)
})

it('keeps dragged hours within their day, and at least a quarter of an hour long', () => {
  const monday = { day: 1, start: 540, end: 1020 }
  const from = { column: 0, minute: 600 }
  // The move by 825 minutes is limited to 960, the latest start for a length of 480.
  expect(getHoursAfterDrag(monday, 'whole', from, { column: 6, minute: 1425 })).toEqual({
    day: 0,
    start: 960,
    end: 1440,
  })
  expect(getHoursAfterDrag(monday, 'start', from, { column: 3, minute: 540 })).toEqual({
    day: 1,
    start: 480,
    end: 1020,
  })
  expect(getHoursAfterDrag(monday, 'end', from, { column: 0, minute: 0 })).toEqual({
    day: 1,
    start: 540,
    end: 555,
  })
})

it('selects hours over several days in both directions', () => {
  const first = { column: 0, minute: 600 }
  const last = { column: 1, minute: 60 }
  const expected = [
    { day: 1, start: 600, end: 1440 },
    { day: 2, start: 0, end: 75 },
  ]
  // The last quarter is included, so 60 becomes an end of 75.
  expect(getHoursBetweenPositions(first, last)).toEqual(expected)
  expect(getHoursBetweenPositions(last, first)).toEqual(expected)
})
