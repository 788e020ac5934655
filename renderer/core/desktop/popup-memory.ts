// Settings of the call popup. The main window stores them and sends them to the shell.
import { getBridge } from '@/core/platform/platform'
import { isCallPopEnabled } from '@/core/settings/call-pop'
import { buildPopupSettingsMessage } from '@/core/storage/lean-popup'
import { readLocalStorageField, writeLocalStorageField } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { asNumber, asObject } from '@/core/storage/stored-shapes'
import { watchShellMessage } from './shell-link'

const FIRST_MESSAGE_MS = 300
const USUAL_SIZE = { width: 275, height: 200 }

const asSize = asObject<typeof USUAL_SIZE>({ width: asNumber, height: asNumber })

/** Also sends the settings without a request: the shell requests them once per page load, maybe before this runs. */
export function initGetCallPopSettingsListener(): () => void {
  const tell = () => getBridge()?.send('popup-settings', buildPopupSettingsMessage(isCallPopEnabled()))
  const stopHearing = watchShellMessage('popup-settings', tell, 'Failed to send call pop settings')
  const timer = setTimeout(tell, FIRST_MESSAGE_MS)
  return () => {
    clearTimeout(timer)
    stopHearing()
  }
}

export function initGetPopupWindowDimensionsListener(): () => void {
  const tell = () => {
    const size = readLocalStorageField(StorageKey.PopupSettings, 'windowDimensions', USUAL_SIZE, asSize)
    if (size) getBridge()?.send('change-popup-dimensions', size)
  }
  return watchShellMessage('change-popup-dimensions', tell, 'Failed to send popup dimensions')
}

export function initSetPopupWindowDimensionsInStorageListener(): () => void {
  return watchShellMessage('set-popup-dimensions-in-localstorage', size =>
    writeLocalStorageField(StorageKey.PopupSettings, 'windowDimensions', size),
  )
}
