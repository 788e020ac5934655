import { useEffect } from 'react'
import { captureException } from '@/core/logging/crash-reports'
import { runWhenIdle } from '@/core/platform/idle'

/** Loads the scripts of some dialogs and pages while the browser is idle. */
export function usePreloadPagesWhenIdle(): void {
  // The dialogs for new calls and texts must accept the first key press.
  useEffect(() => runWhenIdle(() => import('@/phone/new-call-modal').catch(captureException)), [])
  useEffect(() => runWhenIdle(() => import('@/inbox/texts/new-text-modal').catch(captureException)), [])
  // The status page must also open without a network connection.
  useEffect(() => runWhenIdle(() => import('../status/status-page').catch(captureException)), [])
}
