import { useEffect } from 'react'
import { useNavigate } from 'react-router'
import { initGetCopyNumberHotKeyResultListener } from '@/core/desktop/copy-number-hotkey'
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
    const endings = [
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
      for (const end of endings) end()
    }
  }, [navigate])
  useEffect(() => {
    const tellMenus = (enableAuthedMenuItems: boolean) =>
      getShellBridge()?.send('update-menus-after-auth', { enableAuthedMenuItems })
    tellMenus(true)
    return () => tellMenus(false)
  }, [])
  return null
}
