// The state of the player. The position changes several times a second, so components read a slice of it, and only
// the spoken words render again.
import { atom, type PrimitiveAtom, useStore } from 'jotai'
import { useMemo, useRef } from 'react'
import { useAtomSlice } from '@/core/storage/atom-slice'
import type { AudioPlayerHandle } from '@/ui/player/audio-player'

interface PlaybackState {
  /** In milliseconds from the start of the recording. */
  position: number
  isPlaying: boolean
}

export interface Playback extends AudioPlayerHandle {
  state: PrimitiveAtom<PlaybackState>
  getPosition: () => number
}

/**
 * Creates the playback of one player. `player` contains the props of the `AudioPlayer`. With `playback`, other
 * components observe and control it.
 */
export function useNewPlayback() {
  const store = useStore()
  const ref = useRef<AudioPlayerHandle>(null)
  return useMemo(() => {
    const state = atom<PlaybackState>({ position: 0, isPlaying: false })
    const updateState = (changes: Partial<PlaybackState>) =>
      store.set(state, current => ({ ...current, ...changes }))
    const playback: Playback = {
      state,
      getPosition: () => store.get(state).position,
      play: from => ref.current?.play(from),
      pause: () => ref.current?.pause(),
    }
    return {
      playback,
      player: {
        ref,
        onValueChanged: (position: number) => updateState({ position }),
        onPlayStateChange: (isPlaying: boolean) => updateState({ isPlaying }),
      },
    }
  }, [store])
}

export function usePlaybackSlice<Slice extends string | number | boolean>(
  { state }: Playback,
  select: (state: PlaybackState) => Slice,
): Slice {
  return useAtomSlice(state, select)
}
