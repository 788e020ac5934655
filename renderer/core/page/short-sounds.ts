// Sounds for events such as calls, texts and connection changes. Browsers block them until the user has pressed a key
// or a button. Safari allows only audio elements that were played during such a press, so each sound keeps its element.
import { atom, getDefaultStore } from 'jotai'
import SILENCE_URL from '../../../assets/silence.wav'
import { isDesktopApp } from '../platform/platform'

/** Several components may react to the same change. Of their sounds within this time, only the last one is played. */
const SOUND_DEBOUNCE_MS = 300

/** The events after which browsers allow sounds. */
const PRESS_EVENTS = ['pointerdown', 'click', 'keydown'] as const

const sounds = new Map<string, HTMLAudioElement>()
/** Sounds that the browser hasn't allowed yet. */
const lockedSounds = new Set<HTMLAudioElement>()
/** Sounds that should be playing now, even if the browser blocks them. */
const activeSounds = new Set<HTMLAudioElement>()

/** Whether the browser would block the next sound. */
export const isSoundBlockedAtom = atom(false)

/** Loads a sound in advance, so that it plays without a delay and without a network. */
export function preloadSound(url: string): HTMLAudioElement {
  const loadedSound = sounds.get(url)
  if (loadedSound) return loadedSound
  const sound = new Audio()
  sound.preload = 'auto'
  sound.src = url
  sound.load()
  sounds.set(url, sound)
  lockedSounds.add(sound)
  return sound
}

/** Plays the sound until the returned function is called. */
export function startSound(url: string, isLooping: boolean): () => void {
  const sound = preloadSound(url)
  sound.loop = isLooping
  sound.currentTime = 0
  activeSounds.add(sound)
  void play(sound)
  return () => {
    activeSounds.delete(sound)
    sound.pause()
  }
}

export function playSound(url: string): void {
  const sound = preloadSound(url)
  sound.currentTime = 0
  void play(sound)
}

/** Plays the last of several sounds that follow each other quickly. The sound must be preloaded. */
export const playSoundDebounced = debounce((url: string) => {
  if (sounds.has(url)) playSound(url)
})

/** Calls the last of several callbacks that follow each other quickly. */
export const runDebounced = debounce((callback: () => void) => callback())

/** Unlocks sounds when the user presses a key or button. Returns a function that unsubscribes. */
export function unlockSoundsOnUserInput(): () => void {
  const listeners = new AbortController()
  const options = { capture: true, passive: true, signal: listeners.signal }
  for (const press of PRESS_EVENTS) document.addEventListener(press, handlePress, options)
  return () => listeners.abort()
}

/** Checks whether the browser allows sounds, and stores the result in `isSoundBlockedAtom`. */
export async function updateSoundBlockedState(): Promise<void> {
  if (isDesktopApp()) return
  // Only Firefox supports `getAutoplayPolicy`.
  if ('getAutoplayPolicy' in navigator && typeof navigator.getAutoplayPolicy === 'function') {
    setBlocked(navigator.getAutoplayPolicy('mediaelement') !== 'allowed')
  } else await play(new Audio(SILENCE_URL))
}

async function play(sound: HTMLAudioElement): Promise<void> {
  // After a failure of the speaker, Chromium doesn't play the element again until it is reloaded.
  if (sound.error) sound.load()
  try {
    await sound.play()
    lockedSounds.delete(sound)
    setBlocked(false)
  } catch (error) {
    // Any other error means that the sound was stopped right after its start.
    if (error instanceof Error && error.name === 'NotAllowedError') setBlocked(true)
  }
}

function handlePress(): void {
  for (const sound of activeSounds) if (sound.paused && !sound.ended) void play(sound)
  for (const sound of lockedSounds) if (!activeSounds.has(sound)) void unlock(sound)
  if (getDefaultStore().get(isSoundBlockedAtom)) void updateSoundBlockedState()
}

async function unlock(sound: HTMLAudioElement): Promise<void> {
  sound.muted = true
  try {
    await sound.play()
    lockedSounds.delete(sound)
  } catch {
    // The next press retries.
  }
  // A call may have started to ring in the meantime.
  if (!activeSounds.has(sound)) sound.pause()
  sound.muted = false
}

function setBlocked(isBlocked: boolean): void {
  getDefaultStore().set(isSoundBlockedAtom, isBlocked)
}

function debounce<Value>(task: (value: Value) => void): (value: Value) => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  return value => {
    clearTimeout(timer)
    timer = setTimeout(() => task(value), SOUND_DEBOUNCE_MS)
  }
}
