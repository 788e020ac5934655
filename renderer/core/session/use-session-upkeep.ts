import { useEffect } from 'react'
import { followSignIns } from './follow-sign-ins'
import { useSessionAnalytics } from './use-session-analytics'

/** What a page owes the session as long as it lives. The root component of the main window calls it. */
export function useSessionUpkeep(): void {
  useSessionAnalytics()
  useEffect(followSignIns, [])
}
