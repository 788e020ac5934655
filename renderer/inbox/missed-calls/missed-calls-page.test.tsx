import { QueryClientProvider } from '@tanstack/react-query'
import { act, render, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { MissedCallsPage } from './missed-calls-page'

const transport = getLegacyApiClient().getHttpTransport()
const get = vi.spyOn(transport, 'get')
const post = vi.spyOn(transport, 'post')

const NUMBERS = [
  { id: 1, name: 'Line 10', number: '+12025550110', number_for_display: '(202) 555-0110' },
  { id: 2, name: 'line 9', number: '+12025550109', number_for_display: '(202) 555-0109' },
  { id: 3, name: 'Incomplete' },
]

/** The follow-up as the mocked service stores it. */
let tracking: object | null = null

beforeEach(() => {
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7 })
  // Only rows in the visible area are rendered.
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(600)
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(1000)
  get.mockImplementation((async (path: string) => ({
    ok: true,
    status: 200,
    data: getResponseData(path),
  })) as never)
})
afterEach(() => {
  vi.useRealTimers()
  queryClient.clear()
})

function getResponseData(path: string) {
  if (path.startsWith('/users/')) return { results: [{ id: 3, full_name: 'Mia Hart' }] }
  if (path.startsWith('/phone-numbers/')) return { results: NUMBERS }
  if (!path.startsWith('/app/v1/missed-calls/')) return { results: [] }
  const call = {
    id: 55,
    started_at: '2026-03-03T16:30:00Z',
    voicemail_id: 7,
    from: { caller_id: 'Sita Rai', formatted: '(202) 555-0147' },
    to: { phone_number: { name: 'Main number' }, formatted: '(202) 555-0101' },
    missed_call_tracking: tracking,
  }
  return { count: 1, next: null, previous: null, results: [call] }
}

async function open(storedFollowUp: object | null) {
  tracking = storedFollowUp
  const router = createMemoryRouter([{ path: '*', element: <MissedCallsPage /> }])
  render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  )
  await screen.findByText('Sita Rai')
}

const select = (name: RegExp) => screen.findByRole('combobox', { name })
const selectOption = async (name: RegExp, option: string) => {
  await userEvent.click(await select(name))
  await userEvent.click(screen.getByRole('option', { name: option }))
}

it.each([
  [{ follow_up_user: 3, follow_up_status: 'RETURNED_CALL_BACK ' }, 'Returned - Call back', 'Mia Hart'],
  [{ follow_up_user: 12, follow_up_status: 'lost' }, 'Open', 'User 12'],
])('shows the stored follow-up %o', async (storedFollowUp, status, assignee) => {
  await open(storedFollowUp)
  expect((await select(/Follow up Status Sita Rai/)).textContent).toBe(status)
  await waitFor(async () => expect((await select(/Assigned to Sita Rai/)).textContent).toBe(assignee))
})

it('lets users answer a caller only after the call was assigned', async () => {
  await open({ follow_up_status: 'returned_sms' })
  expect(screen.queryByRole('combobox', { name: /Follow up Status/ })).toBeNull()
  expect(screen.getByRole('button', { name: 'New Call: Sita Rai' }).getAttribute('aria-disabled')).toBe(
    'true',
  )
})

it('shows a change at once, and reverts it if the service rejects it', async () => {
  await open({ follow_up_user: 3, follow_up_status: 'returned_sms', follow_up_time_utc: null })
  let reply = (_response: object) => {}
  post.mockImplementation((() => new Promise(resolve => (reply = resolve))) as never)
  await selectOption(/Follow up Status/, 'Returned - Email')
  expect((await select(/Follow up Status/)).textContent).toBe('Returned - Email')
  await waitFor(() =>
    expect(post).toHaveBeenLastCalledWith(
      '/app/v1/missed-calls/',
      {
        call_id: 55,
        pbx: 7,
        follow_up_user: 3,
        follow_up_status: 'returned_email',
        follow_up_time_utc: expect.stringMatching(/^\d{4}-/),
      },
      undefined,
    ),
  )
  reply({ ok: false, status: 503, data: null, problem: 'SERVER_ERROR' })
  await waitFor(async () => expect((await select(/Follow up Status/)).textContent).toBe('Returned - SMS'))

  await selectOption(/Assigned to/, 'Unassigned')
  await waitFor(() =>
    expect(post.mock.lastCall?.[1]).toMatchObject({ follow_up_user: null, follow_up_status: 'open' }),
  )
  reply({ ok: true, status: 200, data: {} })
  await waitFor(() => expect(queryClient.isMutating()).toBe(0))
  expect(screen.queryByRole('combobox', { name: /Follow up Status/ })).toBeNull()
})

it('keeps the status that a colleague has changed since the call was listed', async () => {
  await open({ follow_up_user: 12, follow_up_status: 'open' })
  tracking = { follow_up_user: 12, follow_up_status: 'returned_sms' }
  post.mockResolvedValue({ ok: true, status: 200, data: {} } as never)
  await selectOption(/Assigned to/, 'Mia Hart')
  await waitFor(() =>
    expect(post.mock.lastCall?.[1]).toMatchObject({ follow_up_user: 3, follow_up_status: 'returned_sms' }),
  )
  await waitFor(async () => expect((await select(/Follow up Status/)).textContent).toBe('Returned - SMS'))
})

it.each([
  ['Mia Hart', null],
  ['Unassigned', 3],
])(
  'shows the colleague who has taken a call since it was listed, instead of "%s"',
  async (option, userId) => {
    await open({ follow_up_user: userId, follow_up_status: 'open' })
    tracking = { follow_up_user: 12, follow_up_status: 'open' }
    post.mockClear()
    await selectOption(/Assigned to/, option)
    await waitFor(async () => expect((await select(/Assigned to/)).textContent).toBe('User 12'))
    expect(post).not.toHaveBeenCalled()
  },
)

it('shows the colleague who assigned the call at the same moment and was stored last', async () => {
  await open(null)
  post.mockImplementation((async () => {
    tracking = { follow_up_user: 12, follow_up_status: 'open' }
    return { ok: true, status: 200, data: {} }
  }) as never)
  await selectOption(/Assigned to/, 'Mia Hart')
  await expect.poll(async () => (await select(/Assigned to/)).textContent).toBe('User 12')
})

it('saves nothing if the current version of the call cannot be fetched', async () => {
  await open({ follow_up_user: 12, follow_up_status: 'open' })
  post.mockClear()
  get.mockResolvedValue({ ok: false, status: 503, data: null, problem: 'SERVER_ERROR' } as never)
  await selectOption(/Assigned to/, 'Mia Hart')
  await waitFor(() => expect(queryClient.isMutating()).toBe(0))
  expect((await select(/Assigned to/)).textContent).toBe('User 12')
  expect(post).not.toHaveBeenCalled()
})

const getLastRequest = () =>
  String(get.mock.calls.findLast(([path]) => path.startsWith('/app/v1/missed-calls/'))?.[0])

it('lists the calls of the next day after midnight if "Today" is selected', async () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 9, 17), shouldAdvanceTime: true })
  await open(null)
  const user = userEvent.setup({ advanceTimers: vi.advanceTimersByTime })
  await user.click(screen.getByRole('button', { name: 'Select Date Range' }))
  await user.click(await screen.findByRole('menuitem', { name: 'Today' }))
  const expectCallsSince = (day: number) =>
    waitFor(() =>
      expect(decodeURIComponent(getLastRequest())).toContain(new Date(2026, 2, day).toISOString()),
    )
  await expectCallsSince(9)
  vi.setSystemTime(new Date(2026, 2, 10))
  await act(() => vi.advanceTimersByTimeAsync(30_000))
  await expectCallsSince(10)
})

it('requests calls with the selected filters, and clears several filters at once', async () => {
  await open(null)
  const filter = async (...items: string[]) => {
    await userEvent.click(await screen.findByRole('button', { name: /^Filter/ }))
    const dialog = await screen.findByRole('dialog', { name: 'Filters' })
    for (const item of items) await userEvent.click(await within(dialog).findByRole('button', { name: item }))
    await userEvent.click(within(dialog).getByRole('button', { name: 'Apply Filters' }))
  }
  await filter('Line 10', 'line 9')
  await waitFor(() => expect(getLastRequest()).toContain('to_formatted=2025550109,2025550110'))
  await userEvent.click(await screen.findByRole('button', { name: 'Remove filter: line 9' }))
  await waitFor(() => expect(getLastRequest()).toMatch(/to_formatted=2025550110(&|$)/))
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Remove filter: Line 10' }))
  await filter('Abandoned', 'Mia Hart', 'No follow up required')
  expect(await screen.findByText('4 Filters selected')).toBeDefined()
  await userEvent.click(screen.getByRole('button', { name: 'Clear all filters' }))
  await waitFor(() => expect(screen.queryByText('4 Filters selected')).toBeNull())
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Filter' }))
})
