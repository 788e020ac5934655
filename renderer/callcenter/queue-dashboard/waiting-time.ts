// Sorts callers by their waiting time, formats it, and detects when it is too long.
import { useEffect, useState } from 'react'
import type { QueueCaller } from '@/core/service/queues'

export function isCallerWaiting({ state = 'Waiting' }: QueueCaller): boolean {
  return state === 'Waiting' || state === 'Trying'
}

/** Sorts waiting callers before the others, and longer waits first. */
export function sortQueueCallers(callers: readonly QueueCaller[]): QueueCaller[] {
  return callers.toSorted(
    (left, right) =>
      Number(isCallerWaiting(right)) - Number(isCallerWaiting(left)) || right.score - left.score,
  )
}

/** Formats as 45 sec, 2 min or 2 min, 5 sec. */
export function formatWaitingTime(seconds: number): string {
  if (seconds < 60) return `${seconds} sec`
  const [minutes, rest] = [Math.floor(seconds / 60), seconds % 60]
  return rest === 0 ? `${minutes} min` : `${minutes} min, ${rest} sec`
}

/**
 * Returns whether a waiting caller has reached the threshold in seconds. Re-renders when that happens between two
 * polls. `getFetchedAt` returns when `caller` was fetched.
 */
export function useHasCallerWaitedTooLong(
  caller: QueueCaller,
  threshold: number,
  getFetchedAt: () => number,
): boolean {
  const [now, setNow] = useState(Date.now)
  const isDue = caller.score >= threshold
  const dueAt =
    isCallerWaiting(caller) && !isDue ? getFetchedAt() + (threshold - caller.score) * 1000 : undefined
  useEffect(() => {
    if (dueAt === undefined) return
    const timer = setTimeout(() => setNow(dueAt), dueAt - Date.now())
    return () => clearTimeout(timer)
  }, [dueAt])
  return isCallerWaiting(caller) && (isDue || (dueAt !== undefined && now >= dueAt))
}
