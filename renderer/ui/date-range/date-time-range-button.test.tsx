/*
 * Checks what the range button reports to its page, and which label it shows, when it mounts, when
 * the user picks a menu entry and when the page changes the range. The clock stands at 15:20 on 10
 * May 2024, so the presets have known bounds. Several tests render a small page that stores each
 * reported range and passes it back, which is how an endless exchange of reports would show up.
 * Others render the button alone with a range that stays undefined.
 */
import { CalendarDate, CalendarDateTime } from '@internationalized/date'
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { DATE_RANGE_PRESETS, type DateTimeRange } from './date-range-presets'
import { DateTimeRangeButton } from './date-time-range-button'

/**
 * `CalendarDateTime` counts months from 1 and `Date` from 0, so 5 here and 4 in the clock below
 * both mean May.
 */
const at = (day: number, hours = 0, minutes = 0) => new CalendarDateTime(2024, 5, day, hours, minutes)
const endOf = (day: number) => new CalendarDateTime(2024, 5, day, 23, 59, 59, 999)
const MAY_10 = new CalendarDate(2024, 5, 10)
const { today, yesterday, last14Days, last60Days } = DATE_RANGE_PRESETS

beforeEach(() => {
  // Timers stay real, so the waits of the testing libraries end without anyone advancing the
  // clock.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2024, 4, 10, 15, 20) })
})
afterEach(() => {
  vi.useRealTimers()
})

/**
 * The tests share this mock, so those that count calls clear it first.
 */
const onValueChange = vi.fn<(range: DateTimeRange, isSelectedByUser: boolean) => void>()

interface PageProps {
  range?: DateTimeRange
  extended?: boolean
}

/** Stores the reported range and passes it back to the button, as pages do. */
function Page({ range, extended = false }: PageProps) {
  const [storedRange, setStoredRange] = useState(range)
  return (
    <>
      <DateTimeRangeButton
        dateTimeRange={storedRange}
        onValueChange={(next, isSelectedByUser) => {
          // The call is recorded before the range goes back to the button. A button that answered
          // its own range with another report would be counted twice.
          onValueChange(next, isSelectedByUser)
          setStoredRange(next)
        }}
        useExtendedDates={extended}
      />
      <button type="button" onClick={() => setStoredRange(yesterday())}>
        Follow a link
      </button>
    </>
  )
}

const button = (name: string | RegExp) => screen.getByRole('button', { name })
const selectMenuItem = async (entry: string) => {
  // The range button comes first in the page. It is found by position because its label changes
  // with the range.
  await userEvent.click(screen.getAllByRole('button')[0] ?? document.body)
  await userEvent.click(screen.getByRole('menuitem', { name: entry }))
}

// Each row gives the properties, the expected label and the reported range. A range that ends at
// 23:59 still counts as today and is reported with the exact end, 23:59:59.999. The last 60 days
// keep their bounds in the short menu, but are labelled as a custom range there.
it.each<[string, PageProps, string, DateTimeRange]>([
  ['today if there is no range', {}, 'Today', today(MAY_10)],
  ['a preset', { range: last14Days(MAY_10) }, 'Last 14 Days', last14Days(MAY_10)],
  ['a preset without seconds', { range: { after: at(10), before: at(10, 23, 59) } }, 'Today', today(MAY_10)],
  [
    'a few hours of today',
    { range: { after: at(10, 9), before: at(10, 17) } },
    'Custom Range',
    { after: at(10, 9), before: at(10, 17) },
  ],
  ['a preset that is not in the menu', { range: last60Days(MAY_10) }, 'Custom Range', last60Days(MAY_10)],
  [
    'a preset of the extended menu',
    { range: last60Days(MAY_10), extended: true },
    'Last 60 Days',
    last60Days(MAY_10),
  ],
])('starts with %s, and reports it once', (_case, properties, label, reported) => {
  onValueChange.mockClear()
  render(<Page {...properties} />)
  expect(button(label)).toBeTruthy()
  expect(onValueChange).toHaveBeenCalledExactlyOnceWith(reported, false)
})

it('reports the selected range, and shows a range that the page has set', async () => {
  render(<Page />)
  await selectMenuItem('Last 7 Days')
  // The range starts seven days before 10 May and includes today up to its last millisecond.
  expect(onValueChange).toHaveBeenLastCalledWith({ after: at(3), before: endOf(10) }, true)
  // The link changes the range without the menu, so the button learns of it through its property.
  await userEvent.click(button('Follow a link'))
  expect(button('Yesterday')).toBeTruthy()
})

it('keeps the range when the user clears the dialog and closes it', async () => {
  render(<Page />)
  await selectMenuItem('Custom Range')
  // Drops the report of today that was made on mount.
  onValueChange.mockClear()
  await userEvent.click(button('Clear'))
  await userEvent.click(button('Close'))
  expect(onValueChange).not.toHaveBeenCalled()
  await userEvent.hover(button('Today'))
  // The button formats its bounds in UTC, and this line formats local midnight in local time. Both
  // give the same text in whatever time zone the test runs.
  expect((await screen.findByRole('tooltip')).textContent).toContain(new Date(2024, 4, 10).toLocaleString())
})

it('uses the current date of the given time zone', () => {
  onValueChange.mockClear()
  render(
    <DateTimeRangeButton
      dateTimeRange={undefined}
      onValueChange={onValueChange}
      timeZone="Pacific/Kiritimati"
      useQuickActionButton
    />,
  )
  // Kiritimati is 14 hours ahead of UTC. On a computer set to UTC, 15:20 on 10 May is 05:20 on 11
  // May there.
  expect(onValueChange).toHaveBeenCalledExactlyOnceWith({ after: at(11), before: endOf(11) }, false)
  expect(button('Select Date Range')).toBeTruthy()
})

it('reports nothing for an optional range until the user selects one', async () => {
  onValueChange.mockClear()
  render(<DateTimeRangeButton dateTimeRange={undefined} onValueChange={onValueChange} isOptional />)
  expect(onValueChange).not.toHaveBeenCalled()
  await userEvent.click(button('Select Date Range'))
  await userEvent.click(screen.getByRole('menuitem', { name: 'Today' }))
  expect(onValueChange).toHaveBeenCalledExactlyOnceWith(today(MAY_10), true)
  // The range passed in is still undefined here, so the label comes from the button's own
  // selection.
  expect(button('Today')).toBeTruthy()
})
