/*
 * Tests the section against a faked HTTP transport, so the queries, the mutations and the cache
 * between them run for real. The first two tests click the controls and then compare the checkbox
 * of room 102, the last toast and the last request body. The last test calls the formatter of the
 * status column directly.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, it, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { appI18n } from '@/core/texts/app-i18n'
import { formatRoomStatusAndChangeTime } from './format-room-status-and-time'
import { MarkLinesAsRoomsSection } from './mark-lines-as-rooms-section'

const transport = getLegacyApiClient().getHttpTransport()
const LINES = ['101', '102', '103'].map((number, index) => ({
  id: index + 1,
  extension_uuid: number,
  number,
  name: index === 2 ? 'Suite' : 'Double',
  hospitality: index === 0,
}))
const createResponse = (data: unknown) => ({ ok: true as const, status: 200, data })

/**
 * Answers refetches too, so after a failed change the list returns to these lines.
 */
const get = vi.spyOn(transport, 'get').mockImplementation(async () => createResponse(LINES) as never)
const patch = vi.spyOn(transport, 'patch')
const toast = vi.spyOn(appToaster, 'create').mockReturnValue('id')

// The query client is shared by the tests, so without this the second test would start with cached
// lines.
afterEach(() => queryClient.clear())

/** Returns the checkbox of room 102. */
function renderSection(): Promise<HTMLInputElement> {
  render(
    <QueryClientProvider client={queryClient}>
      <MarkLinesAsRoomsSection pbx={{ id: 9, uuid: 'hotel' }} mayEdit />
    </QueryClientProvider>,
  )
  return screen.findByRole<HTMLInputElement>('checkbox', { name: 'Room 102 active' })
}

it('reverts a checkbox after a failed request, and changes only the lines found that need it', async () => {
  const checkbox = await renderSection()
  let failRequest = () => {}
  // The request stays open until `failRequest` is called, which leaves time to see the checkbox
  // change before the answer.
  patch.mockImplementationOnce(
    () =>
      new Promise(resolve => {
        failRequest = () => resolve({ ok: false, status: 500, data: null, problem: 'SERVER_ERROR' })
      }),
  )
  await userEvent.click(checkbox)
  await waitFor(() => expect(checkbox.checked).toBe(true))
  failRequest()
  await waitFor(() => expect(checkbox.checked).toBe(false))
  expect(toast.mock.lastCall).toMatchObject([{ title: 'Failed to toggle hospitality', type: 'error' }])

  patch.mockResolvedValueOnce(createResponse({ updated_count: 0, failed_count: 1 }) as never)
  // The search finds 101 and 102. Since 101 is a room already, the request must contain just id 2.
  await userEvent.type(screen.getByRole('textbox', { name: 'Search' }), 'double')
  await userEvent.click(screen.getByRole('switch', { name: 'Toggle all rooms active' }))
  await waitFor(() => expect(toast.mock.lastCall).toMatchObject([{ title: 'Failed to update 1 room' }]))
  expect(patch.mock.lastCall?.[1]).toEqual({ extension_ids: [2], hospitality: true })
})

it('shows which lines became rooms before the request failed', async () => {
  const checkbox = await renderSection()
  const changed = LINES.map(line => ({ ...line, hospitality: true }))
  // Set after the first load, so it answers the refetch that follows the failure. The bulk change
  // doesn't touch the cache itself, so a checked box proves that the lines were fetched again.
  get.mockImplementationOnce(async () => createResponse(changed) as never)
  patch.mockResolvedValueOnce({ ok: false, status: 504, data: null, problem: 'SERVER_ERROR' } as never)
  await userEvent.click(screen.getByRole('switch', { name: 'Toggle all rooms active' }))
  await waitFor(() => expect(checkbox.checked).toBe(true))
  expect(toast.mock.lastCall).toMatchObject([{ title: 'Failed to update room activation', type: 'error' }])
})

// The hour and the last digit of the day are left open, because the result depends on the time
// zone of the computer.
it.each([
  [null, /^N\/A$/],
  ['closed', /^closed$/],
  ['1_2027-12-04 12:05:00', /^Clean \(\d+:05\s[AP]M - 12\/0\d\)$/],
  ['9_2027-12-04T12:05:00Z', /^N\/A \(/],
  ['3_some time', /^Inspected$/],
])('formats the line status %j', (status, expected) => {
  expect(formatRoomStatusAndChangeTime(appI18n.t, 'en', status)).toMatch(expected)
})
