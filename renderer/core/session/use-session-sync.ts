import { useEffect } from 'react'
import { useSessionAnalytics } from './use-session-analytics'
import { watchSignInsInOtherWindows } from './watch-sign-ins'

/** Keeps analytics and sign-ins in other windows in sync with the session. Used by the main window's root component. */
export function useAnalyticsAndSignInSync(): void {
  useSessionAnalytics()
  useEffect(watchSignInsInOtherWindows, [])
}
