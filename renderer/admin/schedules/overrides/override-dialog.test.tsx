import { QueryClientProvider } from '@tanstack/react-query'
import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import '@/core/texts/app-i18n'
import { readCurrentOrNextOverrideOfEvent } from '../events/schedule-event'
import { ScheduleOverrideDialog } from './override-dialog'

const changeStartDate = (value: string) => () =>
  fireEvent.change(screen.getByLabelText('Start date'), { target: { value } })
/** The browser reports an empty date and a wrong one while the user types. */
const typeStartDate = (value: string) =>
  ['', value.replace(/..$/, '01'), value].map(date => changeStartDate(date))
const toggleWeekday = (name: string) => () => fireEvent.click(screen.getByRole('checkbox', { name }))

/** Opens the form of a weekly closure. Returns the mocked request that saves it. */
function editClosureOnWednesdays(ruleEnd = '') {
  const record = {
    id: 'a',
    schedule_id: 's',
    summary: 'Staff meeting',
    dtstart: '20990107T000000',
    duration: 'P1D',
    rrule: `FREQ=WEEKLY;BYDAY=WE${ruleEnd}`,
    fbtype: 'BUSY-UNAVAILABLE',
    switchboard_routing: 'CLOSED',
  }
  const event = readCurrentOrNextOverrideOfEvent(record, 'UTC')
  const save = vi.fn().mockResolvedValue(undefined)
  const dialog = <ScheduleOverrideDialog open timeZone="UTC" event={event} onClose={() => {}} save={save} />
  render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={createMemoryRouter([{ path: '/', element: dialog }])} />
    </QueryClientProvider>,
  )
  return save
}

it.each([
  ['moves to the weekday of its new start date', typeStartDate('2099-01-15'), '0115'],
  ['begins on its new weekday', [toggleWeekday('Wed'), toggleWeekday('Thu')], '0108'],
  [
    'keeps its weekday if it begins later',
    [toggleWeekday('Thu'), toggleWeekday('Wed'), ...typeStartDate('2099-02-02')],
    '0205',
  ],
])('a weekly closure on Wednesdays %s', async (_name, changes, firstThursday) => {
  const save = editClosureOnWednesdays()
  for (const change of changes) change()
  fireEvent.click(screen.getByRole('button', { name: 'Save' }))
  await waitFor(() => expect(save).toHaveBeenCalled())
  expect(save.mock.lastCall?.[0]).toMatchObject({
    dtstart: `2099${firstThursday}T000000`,
    rrule: 'FREQ=WEEKLY;INTERVAL=1;BYDAY=TH',
  })
})

it('rejects a weekly closure that ends before the first of its weekdays', async () => {
  const save = editClosureOnWednesdays(';UNTIL=20990107')
  toggleWeekday('Wed')()
  toggleWeekday('Thu')()
  fireEvent.click(screen.getByRole('button', { name: 'Save' }))
  await screen.findByText('End date/time must be after start date/time')
  expect(save).not.toHaveBeenCalled()
})
