import { useEffect } from 'react'
import { getLegacyApiClient } from '@/core/session/service-client'

/** Reports the last rate limit errors when the page closes. */
export function useReportRateLimitErrorsOnClose(): void {
  useEffect(() => {
    const { flushRateLimits } = getLegacyApiClient()
    window.addEventListener('pagehide', flushRateLimits)
    return () => window.removeEventListener('pagehide', flushRateLimits)
  }, [])
}
