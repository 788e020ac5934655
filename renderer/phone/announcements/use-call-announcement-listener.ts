import { useEffect, useRef, useState } from 'react'
import { useSharedVariable } from '@/core/desktop/shared-variables'
import { announce } from '@/core/page/announcer'

/** A window that opens late does not read out what is long past. */
const LONGEST_AGE_MS = 5000
const SHOWN_MS = 8000

/**
 * Speaks in the popup what the main window had to say while nobody looked at it. The result is there to be shown
 * for a while.
 */
export function useCallAnnouncementListener(): string | undefined {
  const [announcement] = useSharedVariable('CallAnnouncement', null)
  const lastId = useRef<string>(undefined)
  const [shownId, setShownId] = useState<string>()
  useEffect(() => {
    if (!announcement || announcement.id === lastId.current) return
    lastId.current = announcement.id
    if (Date.now() - announcement.sentAt > LONGEST_AGE_MS) return
    announce(announcement.message, 'assertive')
    if (announcement.isSpokenOnly) return
    setShownId(announcement.id)
    const timer = setTimeout(() => setShownId(undefined), SHOWN_MS)
    return () => clearTimeout(timer)
  }, [announcement])
  // The main page may have gone meanwhile, and its announcement with it.
  return announcement?.id === shownId ? announcement?.message : undefined
}
