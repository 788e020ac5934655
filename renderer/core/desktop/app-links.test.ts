import { afterEach, expect, it, vi } from 'vitest'
import { type DesktopAppDetectionState, getDesktopLinkMode, launchAppLink, toAppLink } from './app-links'

afterEach(() => void vi.useRealTimers())

it.each<[string, string]>([
  ['{"mode":"always","ignoreDesktopApp":true}', 'always'],
  ['{"ignoreDesktopApp":true}', 'never'],
  ['{"lastDismissDate":"2026-03-09T00:00:00.000Z"}', 'ask'],
])('reads the stored value %s as the mode "%s"', (stored, mode) => {
  const state: DesktopAppDetectionState = JSON.parse(stored)
  expect(getDesktopLinkMode(state)).toBe(mode)
})

it('opens an app link in a temporary frame, without leaving the page', () => {
  vi.useFakeTimers()
  launchAppLink(toAppLink('/calls/12'))
  expect(document.querySelector('iframe')?.src).toBe('vantri://calls/12')
  expect(toAppLink('/')).toBe('vantri://')
  vi.runAllTimers()
  expect(document.querySelector('iframe')).toBeNull()
})
