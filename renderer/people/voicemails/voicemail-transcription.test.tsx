import { QueryClientProvider } from '@tanstack/react-query'
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, expect, it, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { VoicemailTranscription } from './voicemail-transcription'

const get = vi.spyOn(getLegacyApiClient().getHttpTransport(), 'get')
const create = vi.spyOn(appToaster, 'create').mockReturnValue('')
const writeText = vi.fn()

afterEach(() => {
  queryClient.clear()
  vi.clearAllMocks()
  vi.unstubAllGlobals()
})

function open(status: number, transcription?: string) {
  vi.stubGlobal('vantri', { clipboard: { writeText } })
  get.mockResolvedValue(
    status === 200
      ? // This is also the response for the list of the box, which shows that the voicemail belongs to the PBX.
        { ok: true, status, data: { id: 55, transcription, results: [{ id: 55 }] } }
      : { ok: false, status, data: null, problem: 'CLIENT_ERROR' },
  )
  const router = createMemoryRouter([
    { path: '*', element: <VoicemailTranscription pbxId={7} voicemailId={55} /> },
  ])
  render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  )
  return router
}

it.each([
  [403, /in an inbox you don't have access to/],
  [404, 'Voicemail not available.'],
  [410, 'Voicemail has been deleted.'],
  [200, 'Voicemail transcription not available.'],
])('explains a missing transcription after a response with status %i', async (status, text) => {
  open(status)
  expect(await screen.findByText(text)).toBeDefined()
  expect(screen.queryAllByRole('button')).toHaveLength(status === 200 ? 2 : 0)
})

it('copies the transcription, and links to the voicemail', async () => {
  const router = open(200, 'Please call me back.')
  const copy = () => userEvent.click(screen.getByRole('button', { name: /copy/i }))
  await screen.findByText('Please call me back.')
  await copy()
  expect(writeText).toHaveBeenCalledExactlyOnceWith('Please call me back.')
  expect(create).toHaveBeenLastCalledWith(
    expect.objectContaining({ type: 'success', title: 'Voicemail transcript copied to clipboard.' }),
  )
  await userEvent.click(screen.getByRole('button', { name: 'Go to voicemail' }))
  await waitFor(() => expect(router.state.location.pathname).toBe('/voicemails/55'))
})

it('shows an error when copying a missing transcription', async () => {
  open(200)
  await userEvent.click(await screen.findByRole('button', { name: 'Copy to clipboard' }))
  expect(writeText).not.toHaveBeenCalled()
  expect(create).toHaveBeenLastCalledWith(
    expect.objectContaining({ type: 'error', title: 'No voicemail transcript to copy.' }),
  )
})
