import { type RefObject, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { announce } from '@/core/announcements/announcer'
import { CallEventType } from '@/core/events/call-events'
import { EmitterService } from '@/core/events/event-bus'
import { useSignedUrl } from '@/core/page/signed-url'
import { play } from './media'

/** How long the player waits for a new address before it shows an error. */
const PATIENCE_MS = 3_000

interface SourceOptions {
  newestAddress: string
  /** Starts the playback as soon as the sound has loaded. */
  startsAtOnce?: boolean
  onLoadError: (() => void) | undefined
  panel: RefObject<HTMLElement | null>
}

/**
 * Loads a sound into the media element. If its signed address expires during the playback, the playback continues with
 * the next address.
 */
export function useAudioSource(
  media: HTMLMediaElement | null,
  { newestAddress, startsAtOnce = false, onLoadError, panel }: SourceOptions,
) {
  const { t } = useTranslation()
  const { url: address, handleError: fail } = useSignedUrl(newestAddress)
  const [phase, setPhase] = useState<'loading' | 'ready' | 'failed'>('loading')
  const hasAsked = useRef(false)
  const isTriedAgain = useRef(false)
  const givingUp = useRef<ReturnType<typeof setTimeout>>(undefined)

  const isMeantToPlay = useRef(startsAtOnce)
  useEffect(() => {
    if (!media) return
    const { currentTime } = media
    // With a `src` attribute, a cached sound could load before the component receives the events of the element.
    media.src = address
    media.currentTime = currentTime
    if (isMeantToPlay.current) play(media)
    return () => clearTimeout(givingUp.current)
  }, [media, address])

  useEffect(() => {
    if (!media) return
    // Otherwise the remote party would hear the recording, which may be another patient's message.
    return EmitterService.subscribe({
      eventType: CallEventType.CONVERSATION_STARTED,
      callback: () => media.pause(),
    })
  }, [media])

  // The buttons change with the phase. If the focused one unmounts, the focus moves to the player.
  const hadFocus = useRef(false)
  const enter = (next: typeof phase) => {
    hadFocus.current = panel.current?.contains(document.activeElement) ?? false
    setPhase(next)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: the focus is lost when the phase changes
  useEffect(() => {
    if (hadFocus.current && document.activeElement === document.body) panel.current?.focus()
  }, [phase, panel])

  const giveUp = () => {
    // The playback must not start by itself if a working address arrives minutes later.
    isMeantToPlay.current = false
    media?.pause()
    enter('failed')
    if (isTriedAgain.current) announce(t('audioPlayer.mediaError'), 'assertive')
  }
  /** Returns whether there is another address to continue with, or the caller has been asked to fetch one. */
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
      // An expired address also pauses the playback, which must then continue with the next address.
      onPause: () => {
        if (!media?.error) isMeantToPlay.current = false
      },
      // If an address expires during the playback, browsers retry for half a minute before they report an error.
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
      // `load` resets the position, so it is restored.
      const { currentTime } = media
      media.load()
      media.currentTime = currentTime
    },
  }
}
