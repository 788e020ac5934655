import { useEffect, useState } from 'react'
import { formatDuration } from '../formats/durations'

/** Returns the seconds since `start`, updated every second, or 0 without a start time. */
export function useElapsedSeconds(start: Date | null | undefined): number {
  const startedAt = start?.getTime()
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    if (startedAt === undefined) return
    const updateTime = () => setNow(Date.now())
    // `now` may be older than `start`.
    updateTime()
    const timer = setInterval(updateTime, 1000)
    return () => clearInterval(timer)
  }, [startedAt])
  return startedAt === undefined ? 0 : Math.max(0, now - startedAt) / 1000
}

/** Returns the time since `start` as text, such as `0:05` or `1:00:00`. */
export function useElapsedTime(start: Date | null | undefined): string {
  return formatDuration(useElapsedSeconds(start))
}
