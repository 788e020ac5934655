import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import {
  isSoundBlockedAtom,
  playSoundDebounced,
  preloadSound,
  runDebounced,
  startSound,
  unlockSoundsOnUserInput,
} from './short-sounds'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('plays only the last of several debounced sounds, and only preloaded ones', () => {
  const played: string[] = []
  const load = vi.spyOn(HTMLMediaElement.prototype, 'load').mockImplementation(() => {})
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(async function (this: HTMLMediaElement) {
    played.push(this.src)
  })
  for (const url of ['http://x/on.mp3', 'http://x/off.mp3', 'http://x/on.mp3']) preloadSound(url)
  expect(load).toHaveBeenCalledTimes(2)

  playSoundDebounced('http://x/off.mp3')
  vi.advanceTimersByTime(200)
  playSoundDebounced('http://x/on.mp3')
  vi.advanceTimersByTime(299)
  expect(played).toEqual([])
  vi.advanceTimersByTime(1)
  playSoundDebounced('http://x/never-loaded.mp3')
  vi.runAllTimers()
  expect(played).toEqual(['http://x/on.mp3'])
})

it('runs only the last of several debounced callbacks, independent of sounds', () => {
  const [first, last] = [vi.fn(), vi.fn()]
  runDebounced(first)
  runDebounced(last)
  playSoundDebounced('http://x/on.mp3')
  vi.runAllTimers()
  expect([first.mock.calls.length, last.mock.calls.length]).toEqual([0, 1])
})

it('starts to ring after the first press if the browser has blocked the sound', async () => {
  vi.spyOn(HTMLMediaElement.prototype, 'load').mockImplementation(() => {})
  const pause = vi.spyOn(HTMLMediaElement.prototype, 'pause').mockImplementation(() => {})
  const notAllowedError = Object.assign(new Error('No press yet.'), { name: 'NotAllowedError' })
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockRejectedValue(notAllowedError)
  const isBlocked = () => getDefaultStore().get(isSoundBlockedAtom)
  const stopListening = unlockSoundsOnUserInput()
  const stop = startSound('http://x/ring.mp3', true)
  await vi.waitFor(() => expect(isBlocked()).toBe(true))
  play.mockClear().mockResolvedValue()
  document.dispatchEvent(new Event('keydown'))
  await vi.waitFor(() => expect(isBlocked()).toBe(false))
  expect(play.mock.contexts).toContainEqual(
    expect.objectContaining({ src: 'http://x/ring.mp3', muted: false }),
  )
  expect(pause.mock.contexts).not.toContainEqual(expect.objectContaining({ src: 'http://x/ring.mp3' }))
  stop()
  stopListening()
})

it('loads a sound again after an error, because the browser would never play it again', () => {
  const calls: string[] = []
  vi.spyOn(HTMLMediaElement.prototype, 'load').mockImplementation(() => void calls.push('load'))
  vi.spyOn(HTMLMediaElement.prototype, 'pause').mockImplementation(() => {})
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(async () => void calls.push('play'))
  const sound = preloadSound('http://x/failing-ring.mp3')
  startSound('http://x/failing-ring.mp3', true)()
  Object.defineProperty(sound, 'error', { value: { code: 3 } })
  startSound('http://x/failing-ring.mp3', true)()
  expect(calls).toEqual(['load', 'play', 'load', 'play'])
})
