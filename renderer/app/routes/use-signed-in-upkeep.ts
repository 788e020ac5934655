import { useEffect } from 'react'
import { captureException } from '@/core/logging/crash-reports'
import { whenIdle } from '@/core/platform/idle'
import { getLegacyApiClient } from '@/core/session/legacy-client'

/** What a page owes its signed-in user beside the screens. */
export function useSignedInUpkeep(): void {
  useEffect(() => {
    const { flushRateLimits } = getLegacyApiClient()
    window.addEventListener('pagehide', flushRateLimits)
    return () => window.removeEventListener('pagehide', flushRateLimits)
  }, [])
  // The dialogs for new calls and texts accept the first key at once.
  useEffect(() => whenIdle(() => import('@/phone/new-call-modal').catch(captureException)), [])
  useEffect(() => whenIdle(() => import('@/inbox/texts/new-text-modal').catch(captureException)), [])
  // Whoever has lost the network is to read so: by then nothing can be fetched.
  useEffect(() => whenIdle(() => import('../status/status-page').catch(captureException)), [])
}
