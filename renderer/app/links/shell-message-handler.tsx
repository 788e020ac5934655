/*
 * Connects the page to the desktop shell for as long as the component is mounted. One effect
 * registers the listeners that navigate, open the changelog or deal with popup and hotkey
 * settings, and the other switches the shell's menu items on and, at unmount, off.
 */
import { useEffect } from 'react'
import { useNavigate } from 'react-router'
import { initGetCopyNumberHotKeyResultListener } from '@/core/desktop/copied-number-hotkey'
import {
  initGetCallPopSettingsListener,
  initGetPopupWindowDimensionsListener,
  initSetPopupWindowDimensionsInStorageListener,
} from '@/core/desktop/popup-memory'
import { getShellBridge } from '@/core/platform/platform'
import { setModalState } from '@/ui/dialog/modal-state'
import {
  initDeepLinkListener,
  initGoToMessagingListener,
  initSettingsHotkeyListener,
} from './shell-navigation'

/**
 * Handles messages from the desktop shell while a user is signed in. Renders nothing, and does nothing in a browser.
 */
export function ShellMessageHandler() {
  const navigate = useNavigate()
  useEffect(() => {
    // Each call returns the function that stops its listener. An entry that returned anything else
    // would make the cleanup throw and leave the listeners after it running.
    const stopListeners = [
      initDeepLinkListener(navigate, {
        onChangelog: () => setModalState('changelogModal', { open: true }),
      }),
      initSettingsHotkeyListener(navigate),
      initGoToMessagingListener(navigate),
      initGetCallPopSettingsListener(),
      initGetCopyNumberHotKeyResultListener(),
      initGetPopupWindowDimensionsListener(),
      initSetPopupWindowDimensionsInStorageListener(),
    ]
    return () => {
      for (const stop of stopListeners) stop()
    }
  }, [navigate])
  // Kept apart from the listeners, so that a new `navigate` registers those again without
  // switching the menus off and on.
  useEffect(() => {
    const updateMenus = (enableAuthedMenuItems: boolean) =>
      getShellBridge()?.send('update-menus-after-auth', { enableAuthedMenuItems })
    updateMenus(true)
    return () => updateMenus(false)
  }, [])
  return null
}
