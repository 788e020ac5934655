import { useEffect } from 'react'
import { captureException } from '@/core/logging/crash-reports'
import { runWhenIdle } from '@/core/platform/idle'
import { getLegacyApiClient } from '@/core/session/service-client'

/** Reports the last rate limit errors when the page closes, and preloads scripts while the browser is idle. */
export function useSignedInTasks(): void {
  useEffect(() => {
    const { flushRateLimits } = getLegacyApiClient()
    window.addEventListener('pagehide', flushRateLimits)
    return () => window.removeEventListener('pagehide', flushRateLimits)
  }, [])
  // Preloaded, so that the dialogs for new calls and texts accept the first key press.
  useEffect(() => runWhenIdle(() => import('@/phone/new-call-modal').catch(captureException)), [])
  useEffect(() => runWhenIdle(() => import('@/inbox/texts/new-text-modal').catch(captureException)), [])
  // Preloaded, because the status page must also open without a network connection.
  useEffect(() => runWhenIdle(() => import('../status/status-page').catch(captureException)), [])
}
