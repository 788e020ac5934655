import { useEffect, useState } from 'react'

export const DAY_MS = 24 * 60 * 60_000

/**
 * Returns whether a banner was dismissed less than `forMs` ago. `since` is in ISO 8601. Re-renders when the time is
 * over.
 */
export function useIsBannerDismissed(since: string | undefined, forMs: number): boolean {
  const end = since ? Date.parse(since) + forMs : 0
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    const wait = end - Date.now()
    if (!(wait > 0)) return
    const timer = setTimeout(() => setNow(end), wait)
    return () => clearTimeout(timer)
  }, [end])
  return now < end
}
