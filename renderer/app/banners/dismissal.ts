import { useEffect, useState } from 'react'

export const DAY_MS = 24 * 60 * 60_000

/**
 * Returns whether a banner was dismissed less than `durationMs` ago. `dismissedAt` is in ISO 8601. Re-renders when the
 * time is over.
 */
export function useIsBannerDismissed(dismissedAt: string | undefined, durationMs: number): boolean {
  const end = dismissedAt ? Date.parse(dismissedAt) + durationMs : 0
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    const remainingMs = end - Date.now()
    if (!(remainingMs > 0)) return
    const timer = setTimeout(() => setNow(end), remainingMs)
    return () => clearTimeout(timer)
  }, [end])
  return now < end
}
