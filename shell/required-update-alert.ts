// Notifies a user who works in another program that the app requires an update.
import { app, Notification } from 'electron'
import type { RequiredUpdateAlert } from '../bridge/updates'
import { logToMainPage } from './log'
import { machine } from './machine'
import { focusMainWindow, getMainWindow } from './main-window'

let wasShown = false
/** This reference keeps the notification from being garbage collected, which would remove its click handler. */
let notification: Notification | undefined

export function showRequiredUpdateAlert({ title, body }: RequiredUpdateAlert): void {
  if (wasShown) return
  wasShown = true
  if (Notification.isSupported()) {
    notification = new Notification({ title, body })
    notification.on('click', () => {
      notification = undefined
      focusMainWindow()
    })
    notification.on('close', () => {
      notification = undefined
    })
    notification.show()
  } else {
    logToMainPage('Notifications not supported; skipping required-update alert')
  }
  const window = getMainWindow()
  if (machine.platform === 'win32' && window && !window.isFocused()) {
    window.flashFrame(true)
    window.once('focus', () => window.flashFrame(false))
  }
  app.dock?.bounce('critical')
}
