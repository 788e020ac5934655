/*
 * Checks that the popup message for the shell reads the stored flag on each call, so clearing the
 * entry turns `leanPopup` off.
 */
import { expect, it } from 'vitest'
import { buildPopupSettingsMessage, clearLeanPopupEnabled } from './lean-popup'

it('builds the popup settings for the shell', () => {
  localStorage.setItem('leanPopupEnabled', 'true')
  expect(JSON.parse(buildPopupSettingsMessage(true))).toEqual({ callPopEnabled: true, leanPopup: true })
  clearLeanPopupEnabled()
  expect(JSON.parse(buildPopupSettingsMessage(false))).toEqual({ callPopEnabled: false, leanPopup: false })
})
