// Handles the messages of the pages, except those about updates.
import { app, clipboard } from 'electron'
import { popupCallActions } from '../bridge/call-actions'
import { getMessageNames } from '../bridge/message'
import { applyHotkeySetting, removeHotkey, setHotkey } from './copy-number-hotkey'
import { isTelemetryDisabled, partner } from './installation'
import { openExternally } from './links'
import { focusMainWindow, getMainWindow, sendToMainWindow } from './main-window'
import { openDevTools, setSignedIn, updateColorMode } from './menus'
import { handleMessage, handleRequest } from './messages'
import {
  applyPopupSettings,
  getPopupHeight,
  hidePopup,
  resizePopup,
  savePopupSize,
  setPopupAnchor,
  showPopup,
  togglePopup,
} from './popup-window'
import { showRequiredUpdateAlert } from './required-update-alert'
import { fetchServerTime } from './server-time'
import { showPopupIfNeeded } from './window-variables'

/**
 * Connects each message name with the function that does the work. Functions are passed directly
 * where they take the values of the message as they are, and wrapped where values are picked out
 * or passed on.
 */
export function handlePageMessages(): void {
  // The shell asks for these settings by sending the page a message of the same name without
  // values, and the answer arrives here. The hotkey setting below takes the same route.
  handleMessage('popup-settings', async text => {
    // An existing popup has already been shown for its calls, or the user has dismissed it.
    if (await applyPopupSettings(text)) showPopupIfNeeded()
  })
  handleMessage('show-popup-window', showPopup)
  handleMessage('hide-popup-window', hidePopup)
  handleMessage('toggle-popup-window', togglePopup)
  handleMessage('change-popup-dimensions', resizePopup)
  handleMessage('save-popup-dimensions', savePopupSize)
  handleMessage('set-popup-position', setPopupAnchor)
  // Passes the call actions on to the main window under the same name and with the same values. An
  // action added to `popupCallActions` is forwarded without a change here.
  for (const name of getMessageNames(popupCallActions)) {
    handleMessage(name, (...values) => sendToMainWindow(name, ...values))
  }

  // The notice is optional: without one, the window is only focused, and `place` is dropped.
  handleMessage('focus-main-window', (notice, place) => {
    focusMainWindow()
    if (notice) sendToMainWindow(notice, place)
  })
  handleMessage('open-external-url', openExternally)
  // The wrapper hands over the text alone, because `writeText` has a second parameter that selects
  // the clipboard.
  handleMessage('write-clipboard-text', text => clipboard.writeText(text))
  handleMessage('open-devtools', openDevTools)
  handleMessage('update-menus-after-auth', ({ enableAuthedMenuItems }) => setSignedIn(enableAuthedMenuItems))
  handleMessage('color-mode-changed', updateColorMode)
  handleMessage('required-update-alert', showRequiredUpdateAlert)

  handleMessage('global-copy-number-hotkey', applyHotkeySetting)
  handleMessage('set-copy-number-hotkey', setHotkey)
  handleMessage('remove-copy-number-hotkey', removeHotkey)

  handleRequest('get-partner-id', () => partner)
  // True if a build for Intel processors runs on an ARM computer through the translation of the
  // operating system.
  handleRequest('is-translated', () => app.runningUnderARM64Translation)
  handleRequest('is-telemetry-disabled', isTelemetryDisabled)
  // Answers false while there is no main window, and doesn't create one.
  handleRequest('get-main-is-focused', () => getMainWindow()?.isFocused() ?? false)
  handleRequest('get-popup-window-height', getPopupHeight)
  handleRequest('get-server-time', fetchServerTime)
}
