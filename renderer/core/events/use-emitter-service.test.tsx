import { renderHook } from '@testing-library/react'
import { StrictMode, useEffect } from 'react'
import { expect, it, vi } from 'vitest'
import { EmitterService } from './event-bus'
import { PROCESS_UPDATED, type ProcessUpdatedPayload, ToastDisposition } from './process-updated'
import { useEmitterService } from './use-emitter-service'

const COPIED: ProcessUpdatedPayload = {
  disposition: ToastDisposition.Success,
  domain: 'GENERAL',
  operation: 'copyToClipboard',
}

function renderSubscriber(callback: () => void, token: string, singleSubscription?: boolean) {
  return renderHook(
    () => {
      const { subscribe } = useEmitterService()
      useEffect(
        () => subscribe({ eventType: PROCESS_UPDATED, callback }, token, singleSubscription),
        [subscribe],
      )
    },
    { wrapper: StrictMode },
  )
}

it('replaces a subscription with the same token, and unsubscribes when the component unmounts', () => {
  const callback = vi.fn()
  const first = renderSubscriber(callback, 'toasts')
  const second = renderSubscriber(callback, 'toasts')
  first.unmount()
  EmitterService.emit(PROCESS_UPDATED, COPIED)
  expect(callback).toHaveBeenCalledExactlyOnceWith(COPIED)
  second.unmount()
  EmitterService.emit(PROCESS_UPDATED, COPIED)
  expect(callback).toHaveBeenCalledOnce()
})

it('can share a token between subscriptions, and ignores a subscription without one', () => {
  const debug = vi.spyOn(console, 'log').mockImplementation(() => {})
  const callback = vi.fn()
  renderSubscriber(callback, 'shared', false)
  renderSubscriber(callback, 'shared', false)
  renderSubscriber(callback, '')
  EmitterService.emit(PROCESS_UPDATED, COPIED)
  expect(callback).toHaveBeenCalledTimes(2)
  expect(String(debug.mock.calls[0])).toContain(
    'No subscription token provided - skipping PROCESS_UPDATED subscription.',
  )
})
