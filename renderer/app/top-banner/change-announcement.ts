import { useEffect, useEffectEvent, useRef } from 'react'
import { useAnnouncer } from '@/core/announcements/announcer'

/**
 * Announces `text` when `state` changes, which may happen while the user looks elsewhere. The first state is not
 * announced, and neither is a change of the language. `state` is undefined until it is known.
 */
export function useStateChangeAnnouncement(state: string | undefined, text: string): void {
  const announce = useAnnouncer()
  const previousState = useRef(state)
  const announceText = useEffectEvent(() => announce(text))
  useEffect(() => {
    if (state === undefined || state === previousState.current) return
    if (previousState.current !== undefined) announceText()
    previousState.current = state
  }, [state])
}
