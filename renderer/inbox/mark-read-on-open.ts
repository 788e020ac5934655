import type { UseQueryResult } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useRef } from 'react'
import { SessionStorageKey } from '@/core/storage/storage-keys'

/** Call this when the user marks the open record as unread. It then stays unread, also after the page is reloaded. */
export function keepOpenRecordUnread(): void {
  sessionStorage.setItem(SessionStorageKey.KeptUnread, location.pathname)
}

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
    if (sessionStorage.getItem(SessionStorageKey.KeptUnread) === location.pathname) return
    if (data?.read_at === null) onRead()
  })
  useEffect(() => {
    if (isOpened) markRead()
  }, [isOpened])
  // If the record is closed and opened again, it is marked as read. Reloading the page doesn't run this cleanup.
  useEffect(() => () => sessionStorage.removeItem(SessionStorageKey.KeptUnread), [])
}
