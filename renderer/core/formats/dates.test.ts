import { CalendarDateTime } from '@internationalized/date'
import { expect, it } from 'vitest'
import { readLocalClock, toInstant } from './dates'

it('converts an instant to local time and back', () => {
  const instant = new Date(2024, 1, 29, 17, 45, 10, 20)
  expect(readLocalClock(instant)).toEqual(new CalendarDateTime(2024, 2, 29, 17, 45, 10, 20))
  expect(toInstant(readLocalClock(instant))).toEqual(instant)
})
