/*
 * Types, clicks and presses keys in the date range dialog and checks the range it hands over. The
 * range passed in stays the same during a test, so what the fields show after input comes from the
 * dialog's own draft. Each test opens its own dialog with new mocks, under a clock that stands at
 * 10 May 2024.
 */
import { CalendarDateTime } from '@internationalized/date'
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { DateTimeRange } from './date-range-presets'
import { DateTimeRangeModal } from './date-time-range-modal'

const at = (day: number, hours = 0, minutes = 0) => new CalendarDateTime(2024, 5, day, hours, minutes)
const endOf = (day: number) => new CalendarDateTime(2024, 5, day, 23, 59, 59, 999)

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2024, 4, 10) })
})
afterEach(() => {
  vi.useRealTimers()
})

/**
 * `isOpen` is fixed, so the dialog stays on screen after it has called `onClose`.
 */
function open(dateTimeRange: DateTimeRange = {}, dateOnly = false) {
  const onSet = vi.fn<(range: DateTimeRange) => void>()
  const onClose = vi.fn()
  render(
    <DateTimeRangeModal
      isOpen
      dateTimeRange={dateTimeRange}
      dateOnly={dateOnly}
      onClose={onClose}
      onSet={onSet}
    />,
  )
  return { onSet, onClose }
}

/**
 * This finds elements by their accessible label, so it also serves for calendar days and the close
 * button, despite the input type.
 */
const field = (name: string) => screen.getByLabelText<HTMLInputElement>(name)
const button = (name: string) => screen.getByRole('button', { name })

it('moves the focus to the next segment while the user types', async () => {
  const { onSet, onClose } = open()
  // No month starts with 2 and has two digits, so the 2 becomes 02 and the focus moves on. Then 10
  // fills the day and 2024 the year.
  await userEvent.type(field('After month'), '2102024')
  // In the same way 9 becomes 09, 30 fills the minutes and p selects PM, which gives 21:30.
  await userEvent.type(field('After hour'), '930p')
  await userEvent.type(field('Before month'), '2302024')
  // There is no 30 February.
  expect([field('Before day').value, onSet.mock.calls]).toEqual(['29', []])
  await userEvent.keyboard('{Enter}')
  expect(onSet).toHaveBeenCalledExactlyOnceWith({
    after: new CalendarDateTime(2024, 2, 10, 21, 30),
    before: new CalendarDateTime(2024, 2, 29, 23, 59, 59, 999),
  })
  expect(onClose).toHaveBeenCalledOnce()
})

it('completes a single digit when the user leaves the segment or sets the range', async () => {
  const { onSet } = open({ after: at(10, 9) })
  // A 1 could still become 10, 11 or 12, so the segment waits and is padded to 01 when it loses
  // the focus. That padding must not move the focus away from the clicked hour.
  await userEvent.type(field('After month'), '1')
  await userEvent.click(field('After hour'))
  expect([field('After month').value, document.activeElement]).toEqual(['01', field('After hour')])
  await userEvent.type(field('After minute'), '5{Enter}')
  // The matcher treats an undefined `before` as absent. The 5 was padded to 05 before Enter set
  // the range.
  expect(onSet).toHaveBeenCalledWith({ after: new CalendarDateTime(2024, 1, 10, 9, 5) })
})

it('requires the missing segments of an incomplete date', async () => {
  const { onSet } = open({ after: at(10) })
  await userEvent.clear(field('After day'))
  await userEvent.click(button('Set Date Range'))
  // The month and year are still filled, so the empty day is required and the browser's validation
  // stops the submission.
  expect([onSet.mock.calls, field('After day').matches(':invalid')]).toEqual([[], true])
  expect(field('After hour').disabled).toBe(true)
})

it('removes a time when its digits are deleted', async () => {
  const { onSet } = open({ before: at(10, 17) })
  await userEvent.clear(field('Before hour'))
  await userEvent.clear(field('Before minute'))
  await userEvent.keyboard('{Enter}')
  // AM/PM is left alone. Without digits there is no time, so the range ends with the day instead
  // of at 17:00.
  expect(onSet).toHaveBeenCalledWith({ before: endOf(10) })
})

it('switches between AM and PM by keyboard', async () => {
  open({ after: at(10, 9) })
  const meridiem = field('After AM/PM')
  meridiem.focus()
  // Each key acts on the value that the previous one left, starting from AM. An unrelated letter
  // such as x changes nothing, and letters work in either case.
  for (const [key, expected] of [
    ['{ArrowUp}', 'PM'],
    ['{ArrowDown}', 'AM'],
    [' ', 'PM'],
    ['{Home}', 'AM'],
    ['{End}', 'PM'],
    ['x', 'PM'],
    ['{Backspace}', 'AM'],
    ['P', 'PM'],
    ['a', 'AM'],
  ] as const) {
    await userEvent.keyboard(key)
    expect([meridiem.value, meridiem.getAttribute('aria-valuetext')], key).toEqual([expected, expected])
  }
})

it.each([
  ['hours', false, { after: at(10, 9), before: at(10, 8) }],
  ['days', true, { after: at(10), before: endOf(9) }],
])('does not set a range of %s that ends before it starts', async (_case, dateOnly, range) => {
  const { onSet } = open(range, dateOnly)
  expect(screen.getByRole('alert').textContent).toBe('After must be on or before Before')
  // Enter and the button are separate ways to submit, so both are tried while the range is
  // reversed.
  await userEvent.type(field('After month'), '{Enter}')
  await userEvent.click(button('Set Date Range'))
  expect(onSet).not.toHaveBeenCalled()
  await userEvent.type(field('Before day'), '11')
  expect(screen.queryByRole('alert')).toBeNull()
  await userEvent.keyboard('{Enter}')
  expect(onSet).toHaveBeenCalledOnce()
})

it('does not set the range on Enter while a button has the focus', async () => {
  const { onSet, onClose } = open({}, true)
  field('Tuesday, May 7, 2024').focus()
  // Enter picks 7 May as the start. The arrows move one day on to 8 May and one week down to 15
  // May, which the second Enter picks as the end.
  await userEvent.keyboard('{Enter}{ArrowRight}{ArrowDown}{Enter}')
  expect([field('After day').value, field('Before day').value]).toEqual(['07', '15'])
  screen.getByText('Clear').closest('button')?.focus()
  await userEvent.keyboard('{Enter}')
  expect([field('After day').value, field('Before day').value]).toEqual(['', ''])
  field('Close').focus()
  await userEvent.keyboard('{Enter}')
  // Enter pressed a calendar day, Clear and Close in turn, and none of these may also set the
  // range.
  expect([onSet.mock.calls.length, onClose.mock.calls.length]).toEqual([0, 1])
})

it('shows typed days in the calendar', async () => {
  open({}, true)
  expect(screen.getByText('April 2024')).toBeTruthy()
  await userEvent.type(field('Before month'), '12252023')
  expect(screen.getByText('December 2023')).toBeTruthy()
})
