import type { UseQueryResult } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useRef } from 'react'

/** Once for each opening: whoever marks the record as unread while it is open means it. */
export function useReadByOpening(
  { data, isFetching, isError }: UseQueryResult<{ read_at: string | null }>,
  onRead: () => void,
): void {
  // An answer that is under way would show it as unread again, or may tell that it is out of reach.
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
