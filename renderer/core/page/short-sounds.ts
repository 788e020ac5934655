// Short sounds that tell of a change. Several parts of a page may notice the same one: it is heard once.
const SOUND_DEBOUNCE_MS = 300

const sounds = new Map<string, HTMLAudioElement>()

/** Has the sound at hand when its moment comes, without a network too. */
export function preloadSound(url: string): void {
  if (sounds.has(url)) return
  const sound = new Audio()
  sound.preload = 'auto'
  sound.src = url
  sound.load()
  sounds.set(url, sound)
}

/** Of a burst only the last sound is played. It must have been loaded before. */
export const playSoundDebounced = debounce((url: string) => {
  const sound = sounds.get(url)
  if (!sound) return
  sound.currentTime = 0
  // A browser refuses until the user has touched the page.
  sound.play().catch(() => {})
})

/** Of a burst only the last callback is called. */
export const runDebounced = debounce((callback: () => void) => callback())

function debounce<Value>(task: (value: Value) => void): (value: Value) => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  return value => {
    clearTimeout(timer)
    timer = setTimeout(() => task(value), SOUND_DEBOUNCE_MS)
  }
}
