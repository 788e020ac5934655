import { useEffect } from 'react'
import { useReportSessionToAnalytics } from './use-report-session-to-analytics'
import { watchSignInsInOtherWindows } from './watch-sign-ins'

/**
 * Sends the session to analytics, and updates the page after sign-ins and sign-outs in other windows. Used by the main
 * window's root component.
 */
export function useAnalyticsAndSignInSync(): void {
  useReportSessionToAnalytics()
  useEffect(watchSignInsInOtherWindows, [])
}
