// Exchanges messages with the pages. Values from a page are validated before a handler receives them.
import { BrowserWindow, ipcMain, type WebContents } from 'electron'
import {
  allMessagesToShell,
  allRequestsToShell,
  type MessageToPageName,
  type MessageToPageValues,
  type MessageToShellName,
  type MessageToShellValues,
  type RequestToShellName,
  type RequestToShellResult,
  type RequestToShellValues,
} from '../bridge/all-messages'
import { readMessageValues } from '../bridge/message'
import { maySendMessage } from './windows'

export function sendToPage<Name extends MessageToPageName>(
  page: WebContents | undefined,
  name: Name,
  ...values: MessageToPageValues<Name>
): void {
  if (page && !page.isDestroyed()) page.send(name, ...values)
}

export function broadcastToWindows(name: string, ...values: unknown[]): void {
  for (const window of BrowserWindow.getAllWindows()) {
    if (!window.isDestroyed()) window.webContents.send(name, ...values)
  }
}

/**
 * Sets the handler for a message of the pages. Replaces an earlier one. Messages with invalid values, or from a page
 * that may not send them, are ignored.
 */
export function registerMessageHandler<Name extends MessageToShellName>(
  name: Name,
  handler: (...values: MessageToShellValues<Name>) => unknown,
): void {
  ipcMain.removeAllListeners(name)
  ipcMain.on(name, async ({ sender }, ...rawValues) => {
    const values = readMessageValues(allMessagesToShell[name], rawValues)
    if (!values || !maySendMessage(sender, allMessagesToShell[name].sender)) return
    try {
      await handler(...values)
    } catch (error) {
      console.error(`Failed to handle ${name}:`, error)
    }
  })
}

export function removeMessageHandler(name: MessageToShellName): void {
  ipcMain.removeAllListeners(name)
}

/**
 * Sets the handler for a request of the pages. Replaces an earlier one. A page that may not send the request receives
 * null.
 */
export function registerRequestHandler<Name extends RequestToShellName>(
  name: Name,
  handler: (
    ...values: RequestToShellValues<Name>
  ) => RequestToShellResult<Name> | Promise<RequestToShellResult<Name>>,
): void {
  ipcMain.removeHandler(name)
  ipcMain.handle(name, ({ sender }, ...rawValues) => {
    const values = readMessageValues(allRequestsToShell[name], rawValues)
    if (!values) throw new Error(`Not the values of ${name}`)
    return maySendMessage(sender, allRequestsToShell[name].sender) ? handler(...values) : null
  })
}
