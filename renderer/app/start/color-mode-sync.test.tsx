import { act, render } from '@testing-library/react'
import { afterEach, expect, it, vi } from 'vitest'
import { ColorModeSync } from './color-mode-sync'

afterEach(() => vi.unstubAllGlobals())

it('synchronizes the color mode with the shell while it is mounted', () => {
  const send = vi.fn()
  const listeners = new Map<string, (mode: string) => void>()
  vi.stubGlobal('vantri', {
    send,
    receive: (notice: string, listener: (mode: string) => void) => {
      listeners.set(notice, listener)
      return () => listeners.delete(notice)
    },
  })
  const { unmount } = render(<ColorModeSync />)
  act(() => listeners.get('set-color-mode')?.('dark'))
  expect(send.mock.calls).toEqual([
    ['color-mode-changed', 'light'],
    ['color-mode-changed', 'dark'],
  ])
  unmount()
  expect(listeners.size).toBe(0)
})
