// Exchanges messages with the pages. Values from a page are validated before a handler receives them.
import { BrowserWindow, ipcMain, type WebContents } from 'electron'
import {
  type Answer,
  type NoticeValues,
  type PageNotice,
  type PageRequest,
  pageNotices,
  pageRequests,
  type RequestValues,
  type ShellNotice,
  type ShellValues,
} from '../bridge/all-messages'
import { readValues } from '../bridge/message'
import { maySend } from './windows'

export function tellPage<Name extends ShellNotice>(
  page: WebContents | undefined,
  name: Name,
  ...values: ShellValues<Name>
): void {
  if (page && !page.isDestroyed()) page.send(name, ...values)
}

export function tellAllWindows(name: string, ...values: unknown[]): void {
  for (const window of BrowserWindow.getAllWindows()) {
    if (!window.isDestroyed()) window.webContents.send(name, ...values)
  }
}

/** Handles a message of the pages that may send it. Replaces an earlier handler. */
export function onNotice<Name extends PageNotice>(
  name: Name,
  handler: (...values: NoticeValues<Name>) => unknown,
): void {
  ipcMain.removeAllListeners(name)
  ipcMain.on(name, async ({ sender }, ...rawValues) => {
    const values = readValues(pageNotices[name], rawValues)
    if (!values || !maySend(sender, pageNotices[name].sender)) return
    try {
      await handler(...values)
    } catch (error) {
      console.error(`Failed to handle ${name}:`, error)
    }
  })
}

export function ignoreNotice(name: PageNotice): void {
  ipcMain.removeAllListeners(name)
}

/** Handles a request of the pages. A page that may not send it receives null. */
export function onRequest<Name extends PageRequest>(
  name: Name,
  handler: (...values: RequestValues<Name>) => Answer<Name> | Promise<Answer<Name>>,
): void {
  ipcMain.removeHandler(name)
  ipcMain.handle(name, ({ sender }, ...rawValues) => {
    const values = readValues(pageRequests[name], rawValues)
    if (!values) throw new Error(`Not the values of ${name}`)
    return maySend(sender, pageRequests[name].sender) ? handler(...values) : null
  })
}
