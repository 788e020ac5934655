// Shares values between all windows. Shows or hides the popup when the calls or texts change.
import { ipcMain } from 'electron'
import { listNames } from '../bridge/message'
import {
  isSharedValue,
  nameVariableNotice,
  nameVariableRequest,
  type SharedVariable,
  sharedVariables,
} from '../bridge/shared-variables'
import { needsPopup } from './call-rules'
import { log } from './log'
import { tellAllWindows } from './messages'
import { hidePopup, showPopup } from './popup-window'
import { SharedVariables } from './shared-variables'

export const variables = new SharedVariables((name, value) => {
  tellAllWindows(nameVariableNotice(name), value)
  if (name === 'CallList' || name === 'MessageQueue') updatePopup()
})

export function shareVariables(): void {
  for (const name of listNames(sharedVariables)) share(name)
}

function share<Name extends SharedVariable>(name: Name): void {
  ipcMain.on(nameVariableNotice(name), (_event, value: unknown) => {
    if (isSharedValue(name, value)) variables.set(name, value)
    else log(`Refused a value for ${name}`)
  })
  ipcMain.handle(nameVariableRequest(name), () => variables.get(name))
}

const isPopupNeeded = () => needsPopup(variables.get('CallList'), variables.get('MessageQueue'))

/** Shows a new popup if there is already a call or text for it. */
export function showPopupIfNeeded(): void {
  if (isPopupNeeded()) showPopup()
}

function updatePopup(): void {
  void (isPopupNeeded() ? showPopup() : hidePopup())
}
