import { useCallback, useSyncExternalStore } from 'react'

const CHANGES = [
  'emptied',
  'loadedmetadata',
  'durationchange',
  'play',
  'pause',
  'seeking',
  'timeupdate',
  'volumechange',
]

/** What the element itself knows of the playback; the component is drawn anew only when just that changes. */
export function useMedia<Value extends number | boolean>(
  media: HTMLMediaElement | null,
  read: (media: HTMLMediaElement) => Value,
): Value | undefined {
  const follow = useCallback(
    (onChange: () => void) => {
      for (const change of CHANGES) media?.addEventListener(change, onChange)
      return () => {
        for (const change of CHANGES) media?.removeEventListener(change, onChange)
      }
    },
    [media],
  )
  return useSyncExternalStore(follow, () => (media ? read(media) : undefined))
}

export function readPosition(media: HTMLMediaElement): number {
  return media.currentTime * 1000
}

/** In milliseconds; 0 while nobody knows it. */
export function readDuration({ duration }: HTMLMediaElement): number {
  return Number.isFinite(duration) ? Math.floor(duration * 1000) : 0
}

/** The browser keeps it between the beginning and the end. A link may name anything as its moment. */
export function seek(media: HTMLMediaElement, position: number): void {
  if (Number.isFinite(position)) media.currentTime = position / 1000
}

export function skip(media: HTMLMediaElement, milliseconds: number): void {
  seek(media, readPosition(media) + milliseconds)
}

export function play(media: HTMLMediaElement): void {
  // Refused when it is paused at once, or has no sound to play: the player shows both.
  media.play().catch(() => {})
}

export function togglePlay(media: HTMLMediaElement): void {
  if (media.paused) play(media)
  else media.pause()
}

export function toggleMute(media: HTMLMediaElement): void {
  media.muted = !media.muted
}
