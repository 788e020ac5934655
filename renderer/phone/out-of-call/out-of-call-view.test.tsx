import { QueryClientProvider } from '@tanstack/react-query'
import { act, fireEvent, render, screen } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { afterEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { ignoreAccidentalClicks } from '@/core/page/accidental-clicks'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { OutOfCallView } from './out-of-call-view'
import { useDialInputState } from './use-dial-state'

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

function View() {
  return <OutOfCallView dialState={useDialInputState()} />
}

it('does not call the typed number with a click that was meant for "End Call"', () => {
  const stop = ignoreAccidentalClicks()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const startCall = vi.spyOn(phoneActions, 'startCall').mockResolvedValue(true)
  render(
    <QueryClientProvider client={queryClient}>
      <MemoryRouter initialEntries={['/?number=5551234']}>
        <View />
      </MemoryRouter>
    </QueryClientProvider>,
  )
  const click = () => fireEvent.click(screen.getByRole('button', { name: 'Start Call' }))
  click()
  expect(startCall).not.toHaveBeenCalled()
  act(() => vi.advanceTimersByTime(500))
  click()
  expect(startCall).toHaveBeenCalledOnce()
  stop()
})
