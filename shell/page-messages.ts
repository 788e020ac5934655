// Handles the messages of the pages, except those about updates.
import { app, clipboard } from 'electron'
import { popupCallActions } from '../bridge/call-actions'
import { listNames } from '../bridge/message'
import { applyHotkeySetting, removeHotkey, setHotkey } from './copy-number-hotkey'
import { isTelemetryDisabled, partner } from './installation'
import { openExternally } from './links'
import { focusMainWindow, getMainWindow, tellMainPage } from './main-window'
import { followColorMode, openDevTools, setSignedIn } from './menus'
import { onNotice, onRequest } from './messages'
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
import { alertRequiredUpdate } from './required-update-alert'
import { fetchServerTime } from './server-time'
import { showPopupIfNeeded } from './window-variables'

export function servePages(): void {
  onNotice('popup-settings', async text => {
    // An existing popup has already been shown for its calls, or the user has dismissed it.
    if (await applyPopupSettings(text)) showPopupIfNeeded()
  })
  onNotice('show-popup-window', showPopup)
  onNotice('hide-popup-window', hidePopup)
  onNotice('toggle-popup-window', togglePopup)
  onNotice('change-popup-dimensions', resizePopup)
  onNotice('save-popup-dimensions', savePopupSize)
  onNotice('set-popup-position', setPopupAnchor)
  for (const name of listNames(popupCallActions)) {
    onNotice(name, (...values) => tellMainPage(name, ...values))
  }

  onNotice('focus-main-window', (notice, place) => {
    focusMainWindow()
    if (notice) tellMainPage(notice, place)
  })
  onNotice('open-external-url', openExternally)
  onNotice('write-clipboard-text', text => clipboard.writeText(text))
  onNotice('open-devtools', openDevTools)
  onNotice('update-menus-after-auth', ({ enableAuthedMenuItems }) => setSignedIn(enableAuthedMenuItems))
  onNotice('color-mode-changed', followColorMode)
  onNotice('required-update-alert', alertRequiredUpdate)

  onNotice('global-copy-number-hotkey', applyHotkeySetting)
  onNotice('set-copy-number-hotkey', setHotkey)
  onNotice('remove-copy-number-hotkey', removeHotkey)

  onRequest('get-partner-id', () => partner)
  onRequest('is-translated', () => app.runningUnderARM64Translation)
  onRequest('is-telemetry-disabled', isTelemetryDisabled)
  onRequest('get-main-is-focused', () => getMainWindow()?.isFocused() ?? false)
  onRequest('get-popup-window-height', getPopupHeight)
  onRequest('get-server-time', fetchServerTime)
}
