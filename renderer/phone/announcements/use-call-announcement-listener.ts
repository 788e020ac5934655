import { useEffect, useRef, useState } from 'react'
import { announce } from '@/core/announcements/announcer'
import { useSharedVariable } from '@/core/desktop/shared-variables'

/** Older announcements are ignored, so that a window that opens later doesn't read them out. */
const MAX_AGE_MS = 5000
const DISPLAY_MS = 8000

/**
 * Announces in the popup what the main window could not announce while it was in the background. Returns the message
 * for a few seconds, so that the popup can show it.
 */
export function useCallAnnouncementListener(): string | undefined {
  const [announcement] = useSharedVariable('CallAnnouncement', null)
  const lastId = useRef<string>(undefined)
  const [shownId, setShownId] = useState<string>()
  useEffect(() => {
    if (!announcement || announcement.id === lastId.current) return
    lastId.current = announcement.id
    if (Date.now() - announcement.sentAt > MAX_AGE_MS) return
    announce(announcement.message, 'assertive')
    if (announcement.isSpokenOnly) return
    setShownId(announcement.id)
    const timer = setTimeout(() => setShownId(undefined), DISPLAY_MS)
    return () => clearTimeout(timer)
  }, [announcement])
  // The announcement disappears early if the main window closes.
  return announcement?.id === shownId ? announcement?.message : undefined
}
