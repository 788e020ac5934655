import { type RefObject, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { CallEventType } from '@/core/events/call-events'
import { EmitterService } from '@/core/events/event-bus'
import { announce } from '@/core/page/announcer'
import { useSignedAddress } from '@/core/page/signed-address'
import { play } from './media'

/** How long the next address may take before the player says that there is a problem. */
const PATIENCE_MS = 3_000

interface SourceOptions {
  newestAddress: string
  /** Somebody has asked to hear it, and need not press again. */
  startsAtOnce?: boolean
  onLoadError: (() => void) | undefined
  panel: RefObject<HTMLElement | null>
}

/**
 * The sound behind the element. Its address may be over before somebody has heard it to the end: the playback then
 * goes on with the next one.
 */
export function useSource(
  media: HTMLMediaElement | null,
  { newestAddress, startsAtOnce = false, onLoadError, panel }: SourceOptions,
) {
  const { t } = useTranslation()
  const { address, fail } = useSignedAddress(newestAddress)
  const [phase, setPhase] = useState<'loading' | 'ready' | 'failed'>('loading')
  const hasAsked = useRef(false)
  const isTriedAgain = useRef(false)
  const givingUp = useRef<ReturnType<typeof setTimeout>>(undefined)

  const isMeantToPlay = useRef(startsAtOnce)
  useEffect(() => {
    if (!media) return
    const { currentTime } = media
    // Not as an attribute: a sound that is at hand would be loaded before the element tells anybody.
    media.src = address
    media.currentTime = currentTime
    if (isMeantToPlay.current) play(media)
    return () => clearTimeout(givingUp.current)
  }, [media, address])

  useEffect(() => {
    if (!media) return
    // The caller would hear another patient's message.
    return EmitterService.subscribe({
      eventType: CallEventType.CONVERSATION_STARTED,
      callback: () => media.pause(),
    })
  }, [media])

  // The buttons come and go with the phase; the keyboard stays in the player.
  const hadFocus = useRef(false)
  const enter = (next: typeof phase) => {
    hadFocus.current = panel.current?.contains(document.activeElement) ?? false
    setPhase(next)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of the phase is what takes the focus away.
  useEffect(() => {
    if (hadFocus.current && document.activeElement === document.body) panel.current?.focus()
  }, [phase, panel])

  const giveUp = () => {
    // Nobody wants to hear it minutes later, when an address comes that works.
    isMeantToPlay.current = false
    media?.pause()
    enter('failed')
    if (isTriedAgain.current) announce(t('audioPlayer.mediaError'), 'assertive')
  }
  /** Tells whether there is, or may soon be, another address to go on with. */
  const takeNextAddress = (): boolean => {
    fail()
    if (newestAddress !== address) return true
    if (hasAsked.current || !onLoadError) return false
    hasAsked.current = true
    onLoadError()
    return true
  }
  return {
    phase,
    handlers: {
      onLoadedMetadata: () => {
        hasAsked.current = false
        isTriedAgain.current = false
        enter('ready')
      },
      onPlay: () => {
        isMeantToPlay.current = true
      },
      // An address that is over pauses it too.
      onPause: () => {
        if (!media?.error) isMeantToPlay.current = false
      },
      // Refused in the middle of a recording, browsers ask on for half a minute before they call it an error.
      onStalled: takeNextAddress,
      onError: () => {
        if (takeNextAddress()) givingUp.current = setTimeout(giveUp, PATIENCE_MS)
        else giveUp()
      },
    },
    loadAgain: () => {
      hasAsked.current = false
      isTriedAgain.current = true
      if (!media) return
      // Whoever was in the middle of it goes on from there.
      const { currentTime } = media
      media.load()
      media.currentTime = currentTime
    },
  }
}
