// All sounds that the app plays by itself: a call rings, a text arrives, the connection changes. Browsers refuse them
// until the user has pressed a key or a button. Safari allows only the elements that were played during such a press, so
// each sound keeps its element for the life of the page.
import { atom, getDefaultStore } from 'jotai'
import SILENCE_URL from '../../../assets/silence.wav'
import { isDesktopApp } from '../platform/platform'

/** Several parts of a page may notice the same change: its sound is heard once. */
const SOUND_DEBOUNCE_MS = 300

/** The presses after which a browser allows sound. */
const PRESSES = ['pointerdown', 'click', 'keydown'] as const

const sounds = new Map<string, HTMLAudioElement>()
/** Those that the user has not allowed yet by a press. */
const locked = new Set<HTMLAudioElement>()
/** Those that are to be heard now, whether the browser allows it or not. */
const wanted = new Set<HTMLAudioElement>()

/** The browser would refuse the next sound. */
export const isSoundBlockedAtom = atom(false)

/** Has the sound at hand when its moment comes, without a network too. */
export function preloadSound(url: string): HTMLAudioElement {
  const known = sounds.get(url)
  if (known) return known
  const sound = new Audio()
  sound.preload = 'auto'
  sound.src = url
  sound.load()
  sounds.set(url, sound)
  locked.add(sound)
  return sound
}

/** Plays the sound until the returned function is called. */
export function startSound(url: string, isLooping: boolean): () => void {
  const sound = preloadSound(url)
  sound.loop = isLooping
  sound.currentTime = 0
  wanted.add(sound)
  void play(sound)
  return () => {
    wanted.delete(sound)
    sound.pause()
  }
}

export function playSound(url: string): void {
  const sound = preloadSound(url)
  sound.currentTime = 0
  void play(sound)
}

/** Of a burst only the last sound is played. It must have been loaded before. */
export const playSoundDebounced = debounce((url: string) => {
  if (sounds.has(url)) playSound(url)
})

/** Of a burst only the last callback is called. */
export const runDebounced = debounce((callback: () => void) => callback())

/** Makes each press allow the sounds that are still locked. Returns the function that stops it. */
export function unlockSoundsByPress(): () => void {
  const listening = new AbortController()
  const options = { capture: true, passive: true, signal: listening.signal }
  for (const press of PRESSES) document.addEventListener(press, handlePress, options)
  return () => listening.abort()
}

/** Finds out whether the browser allows sound, before a call has to ring. */
export async function checkSoundPermission(): Promise<void> {
  if (isDesktopApp()) return
  // Firefox.
  if ('getAutoplayPolicy' in navigator && typeof navigator.getAutoplayPolicy === 'function') {
    setBlocked(navigator.getAutoplayPolicy('mediaelement') !== 'allowed')
  } else await play(new Audio(SILENCE_URL))
}

async function play(sound: HTMLAudioElement): Promise<void> {
  try {
    await sound.play()
    locked.delete(sound)
    setBlocked(false)
  } catch (error) {
    // Any other error means that the sound was stopped at once.
    if (error instanceof Error && error.name === 'NotAllowedError') setBlocked(true)
  }
}

function handlePress(): void {
  for (const sound of wanted) if (sound.paused && !sound.ended) void play(sound)
  for (const sound of locked) if (!wanted.has(sound)) void unlock(sound)
  if (getDefaultStore().get(isSoundBlockedAtom)) void checkSoundPermission()
}

async function unlock(sound: HTMLAudioElement): Promise<void> {
  sound.muted = true
  try {
    await sound.play()
    locked.delete(sound)
  } catch {
    // The next press tries again.
  }
  // It may have begun to ring meanwhile.
  if (!wanted.has(sound)) sound.pause()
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
