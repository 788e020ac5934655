import { QueryClientProvider } from '@tanstack/react-query'
import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import '@/core/texts/app-i18n'
import { readCurrentOrNextOverrideOfEvent } from '../events/schedule-event'
import { ScheduleOverrideDialog } from './override-dialog'

it('moves a weekly closure to the weekday of its new start date', async () => {
  const record = {
    id: 'a',
    schedule_id: 's',
    summary: 'Staff meeting',
    dtstart: '20990107T000000',
    duration: 'P1D',
    rrule: 'FREQ=WEEKLY;BYDAY=WE',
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
  const startDate = screen.getByLabelText('Start date')
  // The browser reports an empty date while the user types.
  for (const value of ['', '2099-01-15']) fireEvent.change(startDate, { target: { value } })
  fireEvent.click(screen.getByRole('button', { name: 'Save' }))
  await waitFor(() => expect(save).toHaveBeenCalled())
  expect(save.mock.lastCall?.[0]).toMatchObject({
    dtstart: '20990115T000000',
    rrule: 'FREQ=WEEKLY;INTERVAL=1;BYDAY=TH',
  })
})
