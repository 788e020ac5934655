/*
 * Checks that the stored setting counts only while the global `vantri` exists, and that the choice
 * for the patient button reaches local storage. Values are set in the default store, which hooks
 * rendered without a provider read too.
 */
import { renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { afterEach, expect, it, vi } from 'vitest'
import { callPopSettingAtom, patientInfoButtonBehaviorAtom, useCallPopEnabled } from './call-pop'

const store = getDefaultStore()

afterEach(() => void vi.unstubAllGlobals())

it.each([
  [{ callPopEnabled: true }, true],
  [{ callPopEnabled: false }, false],
  // Written without its field: not what a new installation starts with.
  [{}, false],
])('lets %o decide in the desktop app, where it is %s, and never in a browser', (setting, isOn) => {
  store.set(callPopSettingAtom, setting)
  expect(renderHook(useCallPopEnabled).result.current).toBe(false)
  // The platform isn't part of the atom, so the hook is rendered anew after the stub.
  vi.stubGlobal('vantri', {})
  expect(renderHook(useCallPopEnabled).result.current).toBe(isOn)
})

it('keeps for both windows what the button for the patient’s file does', () => {
  store.set(patientInfoButtonBehaviorAtom, 'answer-then-deeplink')
  expect(localStorage.getItem('patientInfoButtonBehavior')).toBe('"answer-then-deeplink"')
})
