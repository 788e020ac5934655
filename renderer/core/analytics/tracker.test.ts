/*
 * Captures events through the hook and through `telemetry` while no handler is set, then checks
 * what the queue in `captured-events` passes to a handler.
 */
import { renderHook } from '@testing-library/react'
import { afterEach, expect, it, vi } from 'vitest'
import { captureAnalyticsEvent, sendQueuedAnalyticsEvents, setAnalyticsEventHandler } from './captured-events'
import { AnalyticsNamespace, telemetry, useAnalytics } from './tracker'

afterEach(() => setAnalyticsEventHandler(undefined))

it('queues the first twenty events until the client has loaded, and adds the namespace to their names', () => {
  const { result, rerender } = renderHook(() => useAnalytics(AnalyticsNamespace.VOICEMAIL))
  const { track } = result.current
  rerender()
  expect(result.current.track).toBe(track)
  track('link_copied')
  telemetry.metric('startup', 120)
  telemetry.track(AnalyticsNamespace.CONTACTS, 'slctd')
  // Three events are already queued, so only 17 of these 20 still fit. Equal events aren't merged
  // in the queue.
  for (let event = 0; event < 20; event++) captureAnalyticsEvent('same', { id: 7 })

  const sendEvent = vi.fn()
  setAnalyticsEventHandler(sendEvent)
  sendQueuedAnalyticsEvents()
  expect(sendEvent.mock.calls.slice(0, 3)).toEqual([
    ['vm_link_copied', undefined],
    ['startup', { value: 120 }],
    ['contacts_slctd', undefined],
  ])
  expect(sendEvent).toHaveBeenCalledTimes(20)
  // The first call emptied the queue, so a second one must not send anything again.
  sendQueuedAnalyticsEvents()
  expect(sendEvent).toHaveBeenCalledTimes(20)
})
