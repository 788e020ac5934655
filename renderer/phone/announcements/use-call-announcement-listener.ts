import { useEffect, useRef } from 'react'
import { useSharedVariable } from '@/core/desktop/shared-variables'
import { announce } from '@/core/page/announcer'

/** A window that opens late does not read out what is long past. */
const LONGEST_AGE_MS = 5000

/** Speaks in the popup what the main window had to say while nobody looked at it. */
export function useCallAnnouncementListener(): void {
  const [announcement] = useSharedVariable('CallAnnouncement', null)
  const lastId = useRef<string>(undefined)
  useEffect(() => {
    if (!announcement || announcement.id === lastId.current) return
    lastId.current = announcement.id
    if (Date.now() - announcement.sentAt <= LONGEST_AGE_MS) announce(announcement.message, 'assertive')
  }, [announcement])
}
