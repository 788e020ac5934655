// Exchanges messages with the pages. Values from a page are validated before a handler receives them.
import { BrowserWindow, ipcMain, type WebContents } from 'electron'
import {
  allPageMessages,
  allPageRequests,
  type PageMessageName,
  type PageMessageValues,
  type PageRequestName,
  type PageRequestResult,
  type PageRequestValues,
  type ShellMessageName,
  type ShellMessageValues,
} from '../bridge/all-messages'
import { readMessageValues } from '../bridge/message'
import { maySendMessage } from './windows'

export function sendToPage<Name extends ShellMessageName>(
  page: WebContents | undefined,
  name: Name,
  ...values: ShellMessageValues<Name>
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
export function registerMessageHandler<Name extends PageMessageName>(
  name: Name,
  handler: (...values: PageMessageValues<Name>) => unknown,
): void {
  ipcMain.removeAllListeners(name)
  ipcMain.on(name, async ({ sender }, ...rawValues) => {
    const values = readMessageValues(allPageMessages[name], rawValues)
    if (!values || !maySendMessage(sender, allPageMessages[name].sender)) return
    try {
      await handler(...values)
    } catch (error) {
      console.error(`Failed to handle ${name}:`, error)
    }
  })
}

export function removeMessageHandler(name: PageMessageName): void {
  ipcMain.removeAllListeners(name)
}

/**
 * Sets the handler for a request of the pages. Replaces an earlier one. A page that may not send the request receives
 * null.
 */
export function registerRequestHandler<Name extends PageRequestName>(
  name: Name,
  handler: (...values: PageRequestValues<Name>) => PageRequestResult<Name> | Promise<PageRequestResult<Name>>,
): void {
  ipcMain.removeHandler(name)
  ipcMain.handle(name, ({ sender }, ...rawValues) => {
    const values = readMessageValues(allPageRequests[name], rawValues)
    if (!values) throw new Error(`Not the values of ${name}`)
    return maySendMessage(sender, allPageRequests[name].sender) ? handler(...values) : null
  })
}
