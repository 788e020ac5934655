import { act, render } from '@testing-library/react'
import { afterEach, expect, it, vi } from 'vitest'
import { ColorModeSync } from './color-mode-sync'

afterEach(() => {
  delete window.vantri
})

it('exchanges the colour mode with the shell as long as it is mounted', () => {
  const send = vi.fn()
  const listeners = new Map<string, (...values: unknown[]) => void>()
  window.vantri = {
    send,
    receive: (notice, listener) => listeners.set(notice, listener),
    removeAllListeners: notice => listeners.delete(notice),
  }
  const { unmount } = render(<ColorModeSync />)
  act(() => listeners.get('set-color-mode')?.('dark'))
  act(() => listeners.get('set-color-mode')?.('sepia'))
  expect(send.mock.calls).toEqual([
    ['color-mode-changed', 'light'],
    ['color-mode-changed', 'dark'],
  ])
  unmount()
  expect(listeners.size).toBe(0)
})
