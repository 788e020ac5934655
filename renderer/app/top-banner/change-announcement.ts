import { useEffect, useRef } from 'react'
import { useAnnouncer } from '@/core/page/announcer'

/** For a state that also changes while the user looks elsewhere. What it is at first is no news. */
export function useChangeAnnouncement(text: string | undefined): void {
  const announce = useAnnouncer()
  const known = useRef(text)
  useEffect(() => {
    if (text === undefined || text === known.current) return
    if (known.current !== undefined) announce(text)
    known.current = text
  }, [text, announce])
}
