import { QueryClientProvider } from '@tanstack/react-query'
import { cleanup, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { VoicemailDetails } from './voicemail-details'

const transport = getLegacyApiClient().getHttpTransport()
const voicemail = {
  id: 55,
  extension_id: 1,
  read_at: '2026-03-03T16:30:00Z',
  created_at: '2026-03-03T16:30:00Z',
  length_in_seconds: 12,
  caller_id_name: 'Sita Rai',
  caller_id_number: '+12025550147',
  from_phone_number: { phone_number: '+12025550147' },
  file_url: null,
}
const createErrorResponse = (status: number) => ({ ok: false, status, data: null, problem: 'CLIENT_ERROR' })
const createResponse = (data: unknown) => ({ ok: true, status: 200, data })

afterEach(() => {
  queryClient.clear()
  vi.restoreAllMocks()
})

/** Renders a voicemail. `response` is the response for it, and `boxes` are the boxes that the user can access. */
function open(response: object, boxes = ['Front desk', 'Billing']) {
  const results = boxes.map((name, index) => ({
    id: 1 + index,
    name,
    type: 'ExtensionLine',
    voicemail_enabled: 1,
    voicemail_status: { unread_count: 0 },
  }))
  vi.spyOn(transport, 'get').mockImplementation((async (path: string) =>
    path === '/voicemails/55/' ? response : createResponse({ results })) as never)
  const router = createMemoryRouter([{ path: '*', element: <VoicemailDetails pbxId={7} voicemailId={55} /> }])
  render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  )
}

it.each([
  [403, "You don't have permission to access this voicemail box"],
  [404, 'Voicemail unavailable'],
  [410, 'Voicemail deleted'],
  [503, 'Try again'],
])('explains an error response with status %i', async (status, text) => {
  open(createErrorResponse(status))
  // A request that failed with 503 is repeated three times first.
  expect(await screen.findByText(text, {}, { timeout: 15_000 })).toBeDefined()
  expect(screen.queryByRole('heading')).toBeNull()
})

it('offers a call and a text only for external numbers, and moving only if there is another box', async () => {
  open(createResponse({ ...voicemail, caller_id_number: '1004' }), ['Front desk'])
  await screen.findByText('Front desk')
  const actions = screen.getAllByRole('button').map(button => button.getAttribute('aria-label'))
  expect(actions).toContain('Delete')
  for (const action of ['New Call', 'New Text', 'Move']) expect(actions).not.toContain(action)
})

it('shows a voicemail of a caller who has withheld name and number', async () => {
  const withheld = { caller_id_name: null, caller_id_number: null, from_phone_number: null }
  open(createResponse({ ...voicemail, ...withheld }))
  expect(await screen.findByRole('heading', { name: 'Unknown Number' })).toBeDefined()
})

it('marks a voicemail as read again if it could not be moved', async () => {
  const put = vi
    .spyOn(transport, 'put')
    .mockImplementation((async (path: string) =>
      path.includes('move') ? createErrorResponse(500) : createResponse(null)) as never)
  open(createResponse(voicemail))
  await userEvent.click(await screen.findByRole('button', { name: 'Move' }))
  const move = screen.getByRole('button', { name: 'Move Voicemail' })
  expect(move.getAttribute('aria-disabled')).toBe('true')
  await userEvent.click(await screen.findByRole('combobox'))
  expect(screen.getAllByRole('option').map(option => option.textContent)).toEqual(['Billing'])
  await userEvent.click(screen.getByRole('option', { name: 'Billing' }))
  await userEvent.click(move)
  await waitFor(() => expect(put).toHaveBeenCalledTimes(3))
  expect(put.mock.calls.map(([path]) => path)).toEqual([
    '/voicemails/55/mark-as-unread/',
    '/voicemails/55/move-to-extension/',
    '/voicemails/55/mark-as-read/',
  ])
})

it('marks a voicemail as unread only after a lost request has marked it as read', async () => {
  const responses: ((response: object) => void)[] = []
  const put = vi
    .spyOn(transport, 'put')
    .mockImplementation((() => new Promise(resolve => responses.push(resolve))) as never)
  open(createResponse({ ...voicemail, read_at: null }))
  await userEvent.click(await screen.findByRole('button', { name: 'Mark as unread' }))
  responses[0]?.({ ok: false, status: 0, data: null, problem: 'NETWORK_ERROR' })
  for (const count of [2, 3]) {
    await waitFor(() => expect(put).toHaveBeenCalledTimes(count))
    responses[count - 1]?.(createResponse(null))
  }
  expect(put.mock.calls.map(([path]) => path)).toEqual([
    '/voicemails/55/mark-as-read/',
    '/voicemails/55/mark-as-read/',
    '/voicemails/55/mark-as-unread/',
  ])
})

it('keeps a voicemail unread after a reload, but not after it was closed, if the user marked it as unread', async () => {
  const put = vi.spyOn(transport, 'put').mockResolvedValue(createResponse(null) as never)
  const openAndLoad = async (count: number) => {
    open(createResponse({ ...voicemail, read_at: null }))
    await waitFor(() => expect(screen.getAllByRole('heading')).toHaveLength(count))
    await waitFor(() => expect(queryClient.isFetching() + queryClient.isMutating()).toBe(0))
  }
  await openAndLoad(1)
  await userEvent.click(screen.getByRole('button', { name: 'Mark as unread' }))
  await waitFor(() => expect(put).toHaveBeenCalledTimes(2))
  // A reload doesn't unmount the previous page either.
  await openAndLoad(2)
  expect(put).toHaveBeenCalledTimes(2)
  cleanup()
  await openAndLoad(1)
  expect(put.mock.lastCall?.[0]).toBe('/voicemails/55/mark-as-read/')
})
