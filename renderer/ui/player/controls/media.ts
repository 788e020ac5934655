import { useCallback, useSyncExternalStore } from 'react'

const MEDIA_EVENTS = [
  'emptied',
  'loadedmetadata',
  'durationchange',
  'play',
  'pause',
  'seeking',
  'timeupdate',
  'volumechange',
]

/** Returns a value that `read` gets from the media element. The component only renders again if that value changes. */
export function useMediaElementValue<Value extends number | boolean>(
  media: HTMLMediaElement | null,
  read: (media: HTMLMediaElement) => Value,
): Value | undefined {
  const subscribe = useCallback(
    (onChange: () => void) => {
      for (const eventName of MEDIA_EVENTS) media?.addEventListener(eventName, onChange)
      return () => {
        for (const eventName of MEDIA_EVENTS) media?.removeEventListener(eventName, onChange)
      }
    },
    [media],
  )
  return useSyncExternalStore(subscribe, () => (media ? read(media) : undefined))
}

export function getPlaybackPositionMs(media: HTMLMediaElement): number {
  return media.currentTime * 1000
}

/** Returns the duration in milliseconds, or 0 while it is unknown. */
export function getMediaDurationMs({ duration }: HTMLMediaElement): number {
  return Number.isFinite(duration) ? Math.floor(duration * 1000) : 0
}

/** Moves to a position in milliseconds. Positions may come from links, so those that aren't finite are ignored. */
export function seek(media: HTMLMediaElement, position: number): void {
  if (Number.isFinite(position)) media.currentTime = position / 1000
}

/** Moves the playback by this many milliseconds, backwards if the number is negative. */
export function skipPlayback(media: HTMLMediaElement, milliseconds: number): void {
  seek(media, getPlaybackPositionMs(media) + milliseconds)
}

export function play(media: HTMLMediaElement): void {
  // `play` rejects if the playback is paused at once or the sound can't be loaded. The player already shows both.
  media.play().catch(() => {})
}

export function togglePlayback(media: HTMLMediaElement): void {
  if (media.paused) play(media)
  else media.pause()
}

export function toggleMediaMute(media: HTMLMediaElement): void {
  media.muted = !media.muted
}
