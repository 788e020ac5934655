// How long callers wait, and when that is too long.
import { useEffect, useState } from 'react'
import type { QueueCaller } from '@/core/service/queues'

export function isWaiting({ state = 'Waiting' }: QueueCaller): boolean {
  return state === 'Waiting' || state === 'Trying'
}

/** Whoever waits before whoever did, and the longest wait first. */
export function orderCallers(callers: readonly QueueCaller[]): QueueCaller[] {
  return callers.toSorted(
    (left, right) => Number(isWaiting(right)) - Number(isWaiting(left)) || right.score - left.score,
  )
}

/** 45 sec; 2 min; 2 min, 5 sec */
export function formatWait(seconds: number): string {
  if (seconds < 60) return `${seconds} sec`
  const [minutes, rest] = [Math.floor(seconds / 60), seconds % 60]
  return rest === 0 ? `${minutes} min` : `${minutes} min, ${rest} sec`
}

/** Turns true by itself, between two polls; `readAt` is when the caller was as the record says. */
export function useHasWaitedTooLong(caller: QueueCaller, threshold: number, readAt: () => number): boolean {
  const [now, setNow] = useState(Date.now)
  const isDue = caller.score >= threshold
  const dueAt = isWaiting(caller) && !isDue ? readAt() + (threshold - caller.score) * 1000 : undefined
  useEffect(() => {
    if (dueAt === undefined) return
    const timer = setTimeout(() => setNow(dueAt), dueAt - Date.now())
    return () => clearTimeout(timer)
  }, [dueAt])
  return isWaiting(caller) && (isDue || (dueAt !== undefined && now >= dueAt))
}
