import { useEffect } from 'react'
import { followSignIns } from './follow-sign-ins'
import { useSessionAnalytics } from './use-session-analytics'

/** Keeps analytics and sign-ins in other windows in sync with the session. Used by the main window's root component. */
export function useSessionUpkeep(): void {
  useSessionAnalytics()
  useEffect(followSignIns, [])
}
