import { type RefObject, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { announce } from '@/core/announcements/announcer'
import { CallStartEventType } from '@/core/events/call-start-events'
import { EmitterService } from '@/core/events/event-bus'
import { useStableSignedUrl } from '@/core/page/signed-url'
import { play } from './media'

/** How long the player waits for a new URL before it shows an error. */
const NEW_URL_TIMEOUT_MS = 3_000

interface AudioLoadingOptions {
  latestUrl: string
  /** Starts the playback as soon as the sound has loaded. */
  autoPlay?: boolean
  onLoadError: (() => void) | undefined
  panel: RefObject<HTMLElement | null>
}

/**
 * Loads a sound into the media element. If its signed URL expires during the playback, the playback continues with
 * the next URL.
 */
export function useAudioLoader(
  media: HTMLMediaElement | null,
  { latestUrl, autoPlay = false, onLoadError, panel }: AudioLoadingOptions,
) {
  const { t } = useTranslation()
  const { url, handleError } = useStableSignedUrl(latestUrl)
  const [phase, setPhase] = useState<'loading' | 'ready' | 'failed'>('loading')
  const hasRequestedUrl = useRef(false)
  const isRetry = useRef(false)
  const failureTimer = useRef<ReturnType<typeof setTimeout>>(undefined)

  const shouldPlay = useRef(autoPlay)
  useEffect(() => {
    if (!media) return
    const { currentTime } = media
    // With a `src` attribute, a cached sound could load before the component receives the events of the element.
    media.src = url
    media.currentTime = currentTime
    if (shouldPlay.current) play(media)
    return () => clearTimeout(failureTimer.current)
  }, [media, url])

  useEffect(() => {
    if (!media) return
    // During a call, the remote party would hear the recording, which may be another patient's message.
    return EmitterService.subscribe({
      eventType: CallStartEventType.CONVERSATION_STARTED,
      callback: () => media.pause(),
    })
  }, [media])

  // The buttons change with the phase. If the focused one unmounts, the focus moves to the player.
  const hadFocus = useRef(false)
  const changePhase = (next: typeof phase) => {
    hadFocus.current = panel.current?.contains(document.activeElement) ?? false
    setPhase(next)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: the focus is lost when the phase changes
  useEffect(() => {
    if (hadFocus.current && document.activeElement === document.body) panel.current?.focus()
  }, [phase, panel])

  const showFailure = () => {
    // The playback must not start by itself if a working URL arrives minutes later.
    shouldPlay.current = false
    media?.pause()
    changePhase('failed')
    if (isRetry.current) announce(t('audioPlayer.mediaError'), 'assertive')
  }
  /** Returns whether there is another URL to continue with, or the caller has been asked to fetch one. */
  const tryNextUrl = (): boolean => {
    handleError()
    if (latestUrl !== url) return true
    if (hasRequestedUrl.current || !onLoadError) return false
    hasRequestedUrl.current = true
    onLoadError()
    return true
  }
  return {
    phase,
    handlers: {
      onLoadedMetadata: () => {
        hasRequestedUrl.current = false
        isRetry.current = false
        changePhase('ready')
      },
      onPlay: () => {
        shouldPlay.current = true
      },
      // An expired URL also pauses the playback, which must then continue with the next URL.
      onPause: () => {
        if (!media?.error) shouldPlay.current = false
      },
      // If a URL expires during the playback, browsers retry for half a minute before they report an error.
      onStalled: tryNextUrl,
      onError: () => {
        if (tryNextUrl()) failureTimer.current = setTimeout(showFailure, NEW_URL_TIMEOUT_MS)
        else showFailure()
      },
    },
    retry: () => {
      hasRequestedUrl.current = false
      isRetry.current = true
      if (!media) return
      // `load` resets the position, so it is restored.
      const { currentTime } = media
      media.load()
      media.currentTime = currentTime
    },
  }
}
