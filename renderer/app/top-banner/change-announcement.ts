import { useEffect, useEffectEvent, useRef } from 'react'
import { useAnnouncer } from '@/core/announcements/announcer'

/**
 * Announces a state that also changes while the user looks elsewhere. The first state is not announced, and neither is
 * another language of its text. `state` is undefined until it is known.
 */
export function useAnnounceStateChange(state: string | undefined, text: string): void {
  const announce = useAnnouncer()
  const known = useRef(state)
  const announceText = useEffectEvent(() => announce(text))
  useEffect(() => {
    if (state === undefined || state === known.current) return
    if (known.current !== undefined) announceText()
    known.current = state
  }, [state])
}
