/*
 * Keeps a sound element in the page while mounted and plays it unless `isSilent` is set. A change
 * of any prop stops and removes the sound, then sets it up again.
 */
import { useEffect, useRef } from 'react'
import { preloadSound, startSound } from '@/core/page/short-sounds'

interface SoundWhileMountedProps {
  id: string
  url: string
  isLooping?: boolean
  isSilent?: boolean
}

/** Plays the sound while the component is mounted. */
export function SoundWhileMounted({ id, url, isLooping = true, isSilent = false }: SoundWhileMountedProps) {
  const container = useRef<HTMLSpanElement>(null)
  useEffect(() => {
    const sound = preloadSound(url)
    sound.id = id
    container.current?.append(sound)
    // A silent sound is still attached to the page, but nothing is started, so the cleanup has
    // nothing to stop.
    const stop = isSilent ? undefined : startSound(url, isLooping)
    return () => {
      stop?.()
      sound.remove()
    }
  }, [id, url, isLooping, isSilent])
  return <span ref={container} hidden />
}
