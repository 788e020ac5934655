import { fireEvent, renderHook } from '@testing-library/react'
import { afterEach, expect, it, vi } from 'vitest'
import { useDeveloperKeySequences } from './developer-key-sequences'

const CHEAT_CODE =
  'ArrowUp ArrowUp ArrowDown ArrowDown ArrowLeft ArrowRight ArrowLeft ArrowRight KeyB KeyA Enter'

const press = (keys: string, modifiers = {}) => {
  for (const code of keys.split(' ')) fireEvent.keyDown(document.body, { code, ...modifiers })
}

afterEach(() => vi.unstubAllGlobals())

it('reacts to its keys only in the desktop app', async () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {})
  const send = vi.fn()
  const chord = { ctrlKey: true, altKey: true, shiftKey: true }
  renderHook(useDeveloperKeySequences)
  press(CHEAT_CODE)
  vi.stubGlobal('vantri', { send })
  press('KeyP KeyP KeyD KeyD', chord)
  press(CHEAT_CODE)
  expect(send.mock.calls).toEqual([['toggle-popup-window'], ['open-devtools']])
  await vi.waitFor(() => expect(log).toHaveBeenCalledTimes(3))
})
