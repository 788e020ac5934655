// Shares values between all windows. Shows or hides the popup when the calls or texts change.
import { ipcMain } from 'electron'
import { getMessageNames } from '../bridge/message'
import {
  getSharedVariableChannel,
  getSharedVariableRequestChannel,
  isSharedVariableValue,
  type SharedVariableName,
  sharedVariables,
} from '../bridge/shared-variables'
import { hasCallOnHold, hasPopupContent } from './call-rules'
import { logToMainPage } from './log'
import { broadcastToWindows } from './messages'
import { hidePopup, showPopup } from './popup-window'
import { SharedVariableStore } from './shared-variable-store'

/** A late click on a call that has just ended hits the popup during this time, not the program behind it. */
const HIDE_DELAY_MS = 500

export const sharedVariableStore = new SharedVariableStore((name, value) => {
  broadcastToWindows(getSharedVariableChannel(name), value)
  if (name === 'CallList' || name === 'MessageQueue') updatePopup()
})

export function registerVariableHandlers(): void {
  for (const name of getMessageNames(sharedVariables)) registerVariable(name)
}

function registerVariable<Name extends SharedVariableName>(name: Name): void {
  ipcMain.on(getSharedVariableChannel(name), (_event, value: unknown) => {
    if (isSharedVariableValue(name, value)) sharedVariableStore.set(name, value)
    else logToMainPage(`Refused a value for ${name}`)
  })
  ipcMain.handle(getSharedVariableRequestChannel(name), () => sharedVariableStore.get(name))
}

const isPopupNeeded = () =>
  hasPopupContent(sharedVariableStore.get('CallList'), sharedVariableStore.get('MessageQueue'))

const isPopupEmpty = () => !isPopupNeeded() && !hasCallOnHold(sharedVariableStore.get('CallList'))

/** Shows the popup if there is a call or text for it. */
export function showPopupIfNotEmpty(): void {
  if (isPopupNeeded()) showPopup()
}

function updatePopup(): void {
  if (isPopupNeeded()) void showPopup()
  else setTimeout(() => isPopupEmpty() && hidePopup(), HIDE_DELAY_MS)
}
