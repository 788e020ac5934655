// Checks the local clock every few minutes. It counts as wrong only after a second check with a similar result.
import { probeClockSkew } from './server-time'

const CLOCK_SKEW_THRESHOLD_MS = 120_000
const CLOCK_SKEW_CHECK_INTERVAL_MS = 300_000
const CLOCK_SKEW_RETRY_MS = 15_000
/** A little more than the interval between checks, so that a regular check can confirm the one before. */
const CLOCK_SKEW_CONFIRM_WINDOW_MS = 315_000
const CLOCK_SKEW_MIN_RECHECK_MS = 60_000

export interface ClockSkew {
  isClockSkewed: boolean
  /** Milliseconds by which the local clock is ahead, negative if it is behind. Null until the first result. */
  skewMs: number | null
}

/**
 * Checks the local clock regularly. Reports a correct clock after each check, a wrong one only if the check before had
 * a similar result. Returns a function that stops the checks.
 */
export function watchClockSkew(report: (result: ClockSkew) => void): () => void {
  let isStopped = false
  let isChecking = false
  let lastSampleAt = 0
  let unconfirmedSkew: { skewMs: number; at: number } | undefined
  let retry: ReturnType<typeof setTimeout> | undefined

  const check = async () => {
    if (isChecking) return
    isChecking = true
    const skewMs = await probeClockSkew().catch(() => null)
    isChecking = false
    if (isStopped || skewMs === null) return
    lastSampleAt = Date.now()
    handleSample(skewMs)
  }

  const handleSample = (skewMs: number) => {
    const previous = unconfirmedSkew
    const isSkewed = Math.abs(skewMs) > CLOCK_SKEW_THRESHOLD_MS
    unconfirmedSkew = isSkewed ? { skewMs, at: lastSampleAt } : undefined
    const isConfirmed =
      previous !== undefined &&
      lastSampleAt - previous.at <= CLOCK_SKEW_CONFIRM_WINDOW_MS &&
      Math.abs(skewMs - previous.skewMs) <= CLOCK_SKEW_THRESHOLD_MS
    clearTimeout(retry)
    if (isSkewed && !isConfirmed) retry = setTimeout(check, CLOCK_SKEW_RETRY_MS)
    else report({ isClockSkewed: isSkewed, skewMs })
  }

  const recheck = () => {
    if (document.hidden || Math.abs(Date.now() - lastSampleAt) < CLOCK_SKEW_MIN_RECHECK_MS) return
    check()
  }

  check()
  const checkInterval = setInterval(check, CLOCK_SKEW_CHECK_INTERVAL_MS)
  document.addEventListener('visibilitychange', recheck)
  window.addEventListener('online', recheck)
  return () => {
    isStopped = true
    clearInterval(checkInterval)
    clearTimeout(retry)
    document.removeEventListener('visibilitychange', recheck)
    window.removeEventListener('online', recheck)
  }
}
