// Keeps a board on the wall alive: a lost poll heals by itself, and a service that stays away is left in peace.
import { onlineManager } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'

export const ASK_AGAIN_MS = 30_000

interface PolledQuery {
  data: unknown
  error: unknown
  isError: boolean
  errorUpdateCount: number
  refetch: () => Promise<{ isError: boolean }>
}

/** What the last failure left: until when the board waits to ask again, or nothing once it has given up. */
export interface Trouble {
  error: unknown
  askAgainAt: number | undefined
}

/** `pausing` is the state of whoever polls: it stops while that is true. */
export function useTrouble(
  queries: readonly PolledQuery[],
  [isPaused, setPaused]: [boolean, (isPaused: boolean) => void],
) {
  const [askAgainAt, setAskAgainAt] = useState<number>()
  // While a question without any answer is asked again it has no error, but the last one still stands.
  const hasFailed = queries.some(
    ({ data, isError, errorUpdateCount }) => isError || (data === undefined && errorUpdateCount > 0),
  )
  const error = queries.find(query => query.error)?.error
  const [lastError, setLastError] = useState(error)
  if (error && error !== lastError) setLastError(error)

  const askAgain = async () => {
    const answers = await Promise.all(queries.map(({ refetch }) => refetch()))
    return answers.every(({ isError }) => !isError)
  }
  const endWaiting = useEffectEvent(async () => {
    // Nobody looks: the polls begin again with whoever does.
    if (document.hidden) setAskAgainAt(Date.now() + ASK_AGAIN_MS)
    else if (!(await askAgain())) setPaused(true)
  })
  useEffect(() => {
    setAskAgainAt(hasFailed ? Date.now() + ASK_AGAIN_MS : undefined)
    if (!hasFailed) setPaused(false)
  }, [hasFailed, setPaused])
  useEffect(() => {
    if (askAgainAt === undefined) return
    const timer = setTimeout(endWaiting, askAgainAt - Date.now())
    return () => clearTimeout(timer)
  }, [askAgainAt])

  // A network that was away is no reason to wait for a click.
  const askOnline = useEffectEvent((isOnline: boolean) => {
    if (isOnline) void askAgain()
  })
  useEffect(() => (isPaused ? onlineManager.subscribe(askOnline) : undefined), [isPaused])

  const trouble: Trouble | undefined = hasFailed
    ? { error: lastError, askAgainAt: isPaused ? undefined : askAgainAt }
    : undefined
  return { trouble, askAgain }
}
