// Settings of the call popup. The main window stores them and sends them to the shell.
import { getShellBridge } from '@/core/platform/platform'
import { isCallPopupEnabled } from '@/core/settings/call-popup'
import { buildPopupSettingsMessage } from '@/core/storage/lean-popup'
import { readLocalStorageField, writeLocalStorageField } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredObjectParser, parseStoredNumber } from '@/core/storage/stored-value-parsers'
import { setShellMessageListener } from './shell-link'

const FIRST_MESSAGE_DELAY_MS = 300
const DEFAULT_SIZE = { width: 275, height: 200 }

const parseSize = createStoredObjectParser<typeof DEFAULT_SIZE>({
  width: parseStoredNumber,
  height: parseStoredNumber,
})

/**
 * Sends the settings to the shell on request, and once without a request: the shell requests them once per page load,
 * maybe before this runs.
 */
export function initGetCallPopSettingsListener(): () => void {
  const sendToShell = () =>
    getShellBridge()?.send('popup-settings', buildPopupSettingsMessage(isCallPopupEnabled()))
  const unsubscribe = setShellMessageListener(
    'popup-settings',
    sendToShell,
    'Failed to send call pop settings',
  )
  const timer = setTimeout(sendToShell, FIRST_MESSAGE_DELAY_MS)
  return () => {
    clearTimeout(timer)
    unsubscribe()
  }
}

export function initGetPopupWindowDimensionsListener(): () => void {
  const sendToShell = () => {
    const size = readLocalStorageField(StorageKey.PopupSettings, 'windowDimensions', DEFAULT_SIZE, parseSize)
    if (size) getShellBridge()?.send('change-popup-dimensions', size)
  }
  return setShellMessageListener('change-popup-dimensions', sendToShell, 'Failed to send popup dimensions')
}

export function initSetPopupWindowDimensionsInStorageListener(): () => void {
  return setShellMessageListener('set-popup-dimensions-in-localstorage', size =>
    writeLocalStorageField(StorageKey.PopupSettings, 'windowDimensions', size),
  )
}
