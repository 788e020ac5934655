/*
 * Runs the prompt, the toast and the reasons dialog together on a small page, and checks what the
 * user sees and which `call_fb` entries are logged. Each test begins with `endCall`, which ends
 * two mock calls under a chosen random number. Timeouts are faked and advanced by hand.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { useEffect } from 'react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { bottomStartToaster } from '@/core/announcements/toasts'
import { Logger } from '@/core/logging/logger'
import { watchCallsAndEmitStartEvents } from '@/telephony/calls/call-events'
import { removeCall } from '@/telephony/calls/call-list'
import { Toasters } from '@/ui/toast/toasters'
import { FeedbackReasonsModal } from '../feedback-reasons-modal'
import { clearMockCalls, mockCalls } from '../mock-calls'
import { useFeedbackPromptAfterCalls } from './feedback-prompt'

const info = vi.fn()

function Page() {
  // Emits the call start events to which the prompt subscribes in order to close the toast.
  useEffect(watchCallsAndEmitStartEvents, [])
  useFeedbackPromptAfterCalls()
  return (
    <>
      <input aria-label="Work" />
      <Toasters />
      <FeedbackReasonsModal />
    </>
  )
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
})
afterEach(() => {
  // The calls and the toaster live outside the rendered tree, so they would carry over into the
  // next test.
  act(clearMockCalls)
  act(() => bottomStartToaster.remove())
  info.mockClear()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

async function endCall(chance: number) {
  // Two calls are needed to show that ending the first one doesn't ask while the other is left.
  mockCalls({ a: {}, b: {} })
  // The modules create their loggers on import, so the spy sits on the prototype that they share.
  // Other messages are dropped.
  vi.spyOn(Logger.prototype, 'info').mockImplementation(
    message => void (message.startsWith('call_fb') && info(message)),
  )
  vi.spyOn(Math, 'random').mockReturnValue(chance)
  render(<Page />)
  act(() => removeCall('a'))
  expect(info).not.toHaveBeenCalled()
  await act(async () => removeCall('b'))
}
const button = (name: string) => screen.getByRole('button', { name })
const readLog = () => info.mock.calls.flat()

it("doesn't ask after most calls", async () => {
  // Tests the boundary: the prompt asks below 0.1, so exactly 0.1 must not ask.
  await endCall(0.1)
  expect([screen.queryByText('Rate your call audio'), readLog()]).toEqual([null, []])
})

it('thanks the user and returns the focus to its previous element', async () => {
  await endCall(0.05)
  const work = screen.getByRole('textbox')
  // The input needs the focus before the toast's button gets it, since the toast records where the
  // focus came from.
  work.focus()
  act(() => button('Good call quality').focus())
  fireEvent.click(button('Good call quality'))
  expect(screen.getByText('Thanks!')).toBeTruthy()
  expect(document.activeElement).toBe(button('Dismiss'))
  // Matches the time for which the thanks are shown, after which the toast closes itself.
  await act(async () => vi.advanceTimersByTime(2000))
  expect(document.activeElement).toBe(work)
  expect(readLog()).toEqual(['call_fb_displayed', 'call_fb_thumbs_up'])
})

it('waits until the page is visible, and closes for the next call', async () => {
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  await endCall(0)
  expect(screen.queryByText('Rate your call audio')).toBeNull()
  visibility.mockReturnValue('visible')
  // Changing the mocked value notifies nobody. The waiting listener checks the visibility again on
  // this event.
  await act(async () => document.dispatchEvent(new Event('visibilitychange')))
  // Kept in a variable, so that its state can be compared before and after the next call starts.
  const toast = screen.getByText('Rate your call audio').closest<HTMLElement>('[data-state]')
  expect(toast?.dataset.state).toBe('open')
  await act(async () => mockCalls({ c: { status: 'RINGING' } }))
  expect(toast?.dataset.state).toBe('closed')
})

it('logs the reasons in the order in which they were selected', async () => {
  await endCall(0)
  fireEvent.click(button('Poor call quality'))
  for (const name of ['There was echo', 'Sound was delayed', 'Other audio issue', 'There was echo']) {
    fireEvent.click(screen.getByRole('checkbox', { name }))
  }
  // The loop ticked echo and then unticked it, so this third click adds it again at the end, after
  // the delay and the other issue.
  fireEvent.click(screen.getByRole('checkbox', { name: 'There was echo' }))
  fireEvent.click(button('Submit Feedback'))
  // Skips `call_fb_displayed`, which was logged when the toast appeared.
  expect(readLog().slice(1)).toEqual([
    'call_fb_thumbs_down',
    'call_fb_sound_delayed',
    'call_fb_other_audio_issue',
    'call_fb_echo',
  ])
})
