import type { UseQueryResult } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useRef } from 'react'

/** Calls `onRead` once when an unread record is opened. The user can then mark the open record as unread again. */
export function useMarkReadOnOpen(
  { data, isFetching, isError }: UseQueryResult<{ read_at: string | null }>,
  onRead: () => void,
): void {
  // A pending response could show the record as unread again, or report that the user has no access.
  const isOpened = data !== undefined && !isFetching && !isError
  const isMarked = useRef(false)
  const markRead = useEffectEvent(() => {
    if (isMarked.current) return
    isMarked.current = true
    if (data?.read_at === null) onRead()
  })
  useEffect(() => {
    if (isOpened) markRead()
  }, [isOpened])
}
