// Creates the windows of the app.
import { BrowserWindow, type BrowserWindowConstructorOptions, type WebContents } from 'electron'
import type { AllowedSenderWindow, WindowRole } from '../bridge/message'
import { preloadScript } from './installation'
import { logToMainPage } from './log'

const RELOAD_DELAY_AFTER_CRASH_MS = 1_000

const roles = new WeakMap<WebContents, WindowRole>()

/** Creates a window. Its page can reach the shell only through the bridge, with the messages of its role. */
export function createWindow(role: WindowRole, options: BrowserWindowConstructorOptions): BrowserWindow {
  const window = new BrowserWindow({
    ...options,
    webPreferences: {
      ...options.webPreferences,
      ...{ preload: preloadScript, contextIsolation: true, sandbox: true, devTools: true },
    },
  })
  roles.set(window.webContents, role)
  // Many modules of the shell add listeners to a page. This limit prevents Node's warning about a memory leak.
  window.webContents.setMaxListeners(40)
  // A window whose page has crashed stays empty, and a user who works in another program would miss all calls.
  window.webContents.on('render-process-gone', () =>
    setTimeout(() => window.isDestroyed() || window.reload(), RELOAD_DELAY_AFTER_CRASH_MS),
  )
  return window
}

export function maySendMessage(page: WebContents, sender: AllowedSenderWindow): boolean {
  return sender === 'any' || roles.get(page) === sender
}

/**
 * Waits until the page has loaded. Ignores the error of a load that was interrupted by another one or by closing the
 * window.
 */
export async function waitForPageLoad(load: Promise<void>, window: BrowserWindow): Promise<void> {
  try {
    await load
  } catch (error) {
    const text = String(error)
    const isInterrupted = /ERR_ABORTED/i.test(text) || (/ERR_FAILED/i.test(text) && window.isDestroyed())
    if (!isInterrupted) throw error
    logToMainPage(`Window load interrupted (ignored): ${error}`)
  }
}
