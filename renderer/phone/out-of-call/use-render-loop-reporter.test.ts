import { renderHook } from '@testing-library/react'
import { beforeEach, expect, it, vi } from 'vitest'
import { telemetry } from '@/core/analytics/tracker'
import { queryClient } from '@/core/cache/query-client'
import { setModalState } from '@/ui/dialog/modal-state'
import { useRenderLoopReporter } from './use-render-loop-reporter'

const track = vi.spyOn(telemetry, 'track').mockImplementation(() => {})
const fail = (message: string) => window.dispatchEvent(new ErrorEvent('error', { message }))

beforeEach(() => {
  vi.clearAllMocks()
  vi.useFakeTimers()
  return () => vi.useRealTimers()
})

it('reports endless re-rendering of the page, at most once per interval', () => {
  window.history.replaceState(null, '', '/web-phone')
  const typed = { activeTab: 'dialpad', phoneNumberLength: 3, hasAutoDialNumber: false }
  queryClient.setQueryData(['contactSources', 0], [{ id: 1 }])
  renderHook(() => useRenderLoopReporter({ ...typed, search: 'Roe' }))
  fail('Minified React error #1850')
  expect(track).not.toHaveBeenCalled()
  setModalState('callModal', { open: true })
  fail('Minified React error #185; visit the manual')
  vi.advanceTimersByTime(10_000)
  fail('Maximum update depth exceeded.')
  expect(track).toHaveBeenCalledOnce()
  expect(track.mock.calls[0]?.[2]).toMatchObject({
    ...typed,
    searchValueLength: 3,
    callListLength: 0,
    isAnyModalOpen: true,
    contactSourcesLoadingState: 'success',
    contactsListLoadingState: 'none',
    hasContactSources: true,
    hasSelectedContactSource: false,
  })
  vi.advanceTimersByTime(20_000)
  fail('Maximum update depth exceeded.')
  expect(track).toHaveBeenCalledTimes(2)

  vi.advanceTimersByTime(40_000)
  window.history.replaceState(null, '', '/calls')
  fail('Maximum update depth exceeded.')
  expect(track).toHaveBeenCalledTimes(2)
})
