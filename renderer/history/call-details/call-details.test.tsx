import { QueryClientProvider } from '@tanstack/react-query'
import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { MemoryRouter } from 'react-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { CallDirection } from '@/core/formats/call-records'
import { type CallRecord, CallStatus } from '@/core/service/calls'
import { getGatewayTransport } from '@/core/session/gateway-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { selectedCallDetailsTabAtom } from '../calls/selected-tab'
import { CallDetails } from './call-details'

const now = new Date().toISOString()
const CALL: CallRecord = {
  id: 5,
  pbx: { id: 7 },
  direction: CallDirection.Inbound,
  status: CallStatus.Completed,
  started_at: now,
  ended_at: now,
  created_at: now,
  updated_at: now,
  duration_in_seconds: 4,
  is_missed: false,
  recording_url: 'https://storage.test/5.mp3',
  from: { caller_id: 'Sita Rai', formatted: '(202) 555-0147' },
  to: {},
}

/** The call as the mocked service returns it. */
let call: object = CALL
const notFoundResponse = { ok: false, status: 404, data: { error: 'not_found' }, problem: 'CLIENT_ERROR' }
const getFromGateway = vi.spyOn(getGatewayTransport(), 'get').mockResolvedValue(notFoundResponse as never)
let voicemail: object = { id: 9, extension_id: 30 }
vi.spyOn(getLegacyApiClient().getHttpTransport(), 'get').mockImplementation((async (path: string) => {
  const responses = { '/calls/5/': call, '/call-transcripts/3/': { data: null }, '/voicemails/9/': voicemail }
  const data = Object.entries(responses).find(([endpoint]) => path.startsWith(endpoint))?.[1]
  return { ok: true, status: 200, data: structuredClone(data ?? { results: [{ id: 3 }] }) }
}) as never)

beforeEach(() => {
  call = CALL
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7, callAnalyticsEnabled: true })
  getDefaultStore().set(selectedCallDetailsTabAtom, 'overview')
})
afterEach(() => {
  queryClient.clear()
  getDefaultStore().set(userSessionDataAtom, {})
})

const renderDetails = () =>
  render(
    <MemoryRouter>
      <QueryClientProvider client={queryClient}>
        <CallDetails
          pbxId={7}
          callId={5}
          requestedTimestamp={undefined}
          isModal={false}
          onClose={vi.fn()}
          onExpand={vi.fn()}
        />
      </QueryClientProvider>
    </MemoryRouter>,
  )

it('keeps playing when it turns out that the call has no transcript', async () => {
  const { container } = renderDetails()
  await screen.findByRole('tab', { name: 'Transcripts' })
  const audio = container.ownerDocument.querySelector('audio')
  expect(audio).not.toBeNull()
  call = { ...CALL, transcription_status: 'AUDIO_TOO_SHORT' }
  await act(() => queryClient.refetchQueries({ queryKey: ['calls', 7, 5] }))
  await waitFor(() => expect(screen.queryByRole('tab')).toBeNull())
  expect(container.ownerDocument.querySelector('audio')).toBe(audio)
})

it('plays a call whose transcription has no result', async () => {
  call = { ...CALL, transcription_status: 'COMPLETED' }
  const { container } = renderDetails()
  await userEvent.click(await screen.findByRole('tab', { name: 'Transcripts' }))
  await screen.findByText('Transcript is not available')
  expect(container.ownerDocument.querySelector('audio')).not.toBeNull()
})

it('does not promise a transcript that has failed', async () => {
  call = { ...CALL, transcription_status: 'FAILED' }
  renderDetails()
  await userEvent.click(await screen.findByRole('tab', { name: 'Transcripts' }))
  await screen.findByText('Transcript is not available')
  await userEvent.click(screen.getByRole('tab', { name: 'Stats' }))
  await screen.findByText('Statistics are not available')
})

it('shows a call without a known caller or start', async () => {
  call = { ...CALL, from: null, started_at: null }
  renderDetails()
  await waitFor(() => expect(screen.getAllByText('Unknown Number')).toHaveLength(2))
})

it('refetches a call that was in progress when it was last opened', async () => {
  call = { ...CALL, status: CallStatus.InProgress, ended_at: null }
  const { unmount } = renderDetails()
  await screen.findByText('Call in progress')
  unmount()
  call = CALL
  renderDetails()
  await waitFor(() => expect(screen.queryByText('Call in progress')).toBeNull())
})

it('adds the summary, the voicemail and its transcription when they arrive after the end of the call', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true })
  const waitForNextRequests = () => act(() => vi.advanceTimersByTimeAsync(15_000))
  call = { ...CALL, is_missed: true, recording_url: null }
  renderDetails()
  await screen.findByText('Missed')

  call = { ...call, voicemail_id: 9 }
  const report = { pbx_id: 7, call_id: 5, summary: 'Sita asks for a new appointment.' }
  getFromGateway.mockResolvedValue({ ok: true, status: 200, data: report } as never)
  await waitForNextRequests()
  await screen.findByText('Sita asks for a new appointment.')
  await screen.findByText('Voicemail transcription not available.')

  voicemail = { ...voicemail, transcription: 'Please call me back.' }
  await waitForNextRequests()
  await screen.findByText('Please call me back.')
  vi.useRealTimers()
})
