/*
 * Covers the popup setting with and without the desktop global, then the stored form of the
 * button's behavior. The default store connects both halves: tests write to it, and the hook reads
 * from it without a provider.
 */
import { renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { afterEach, expect, it, vi } from 'vitest'
import { callPopSettingAtom, patientInfoButtonBehaviorAtom, useCallPopEnabled } from './call-popup'

const store = getDefaultStore()

// Without this, the next case would start with `vantri` defined and its browser check would run as
// desktop.
afterEach(() => void vi.unstubAllGlobals())

it.each([
  [{ callPopEnabled: true }, true],
  [{ callPopEnabled: false }, false],
  // A stored entry without the field means off, although new installations start with on.
  [{}, false],
])('reads %o as %s in the desktop app, and as off in a browser', (setting, isEnabled) => {
  store.set(callPopSettingAtom, setting)
  expect(renderHook(useCallPopEnabled).result.current).toBe(false)
  vi.stubGlobal('vantri', {})
  expect(renderHook(useCallPopEnabled).result.current).toBe(isEnabled)
})

it('stores the behavior of the button for patient information for both windows', () => {
  store.set(patientInfoButtonBehaviorAtom, 'answer-then-deeplink')
  // The inner quotes belong to the value, which is stored as JSON.
  expect(localStorage.getItem('patientInfoButtonBehavior')).toBe('"answer-then-deeplink"')
})
