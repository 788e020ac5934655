import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { playSoundDebounced, preloadSound, runDebounced } from './short-sounds'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('plays the last sound of a burst once, and only what was loaded', () => {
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

it('runs the last task of a burst, whatever sounds meanwhile', () => {
  const [first, last] = [vi.fn(), vi.fn()]
  runDebounced(first)
  runDebounced(last)
  playSoundDebounced('http://x/on.mp3')
  vi.runAllTimers()
  expect([first.mock.calls.length, last.mock.calls.length]).toEqual([0, 1])
})
