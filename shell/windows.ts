// What the windows of the app have in common.
import { BrowserWindow, type BrowserWindowConstructorOptions, type WebContents } from 'electron'
import type { Sender, WindowRole } from '../bridge/message'
import { preloadScript } from './installation'
import { log } from './log'

const REST_AFTER_CRASH_MS = 1_000

const roles = new WeakMap<WebContents, WindowRole>()

/** A window whose page reaches the shell by the bridge alone, with the messages of its role. */
export function createWindow(role: WindowRole, options: BrowserWindowConstructorOptions): BrowserWindow {
  const window = new BrowserWindow({
    ...options,
    webPreferences: {
      ...options.webPreferences,
      ...{ preload: preloadScript, contextIsolation: true, sandbox: true, devTools: true },
    },
  })
  roles.set(window.webContents, role)
  // Every part of the shell that follows a page listens to it.
  window.webContents.setMaxListeners(40)
  // Else it stays empty: whoever works in another program would wait for calls that nobody can take any more.
  window.webContents.on('render-process-gone', () =>
    setTimeout(() => window.isDestroyed() || window.reload(), REST_AFTER_CRASH_MS),
  )
  return window
}

export function maySend(page: WebContents, sender: Sender): boolean {
  return sender === 'any' || roles.get(page) === sender
}

/** Waits for a page. One that another page or the window's end came before is no failure. */
export async function awaitLoad(load: Promise<void>, window: BrowserWindow): Promise<void> {
  try {
    await load
  } catch (error) {
    const text = String(error)
    const isInterrupted = /ERR_ABORTED/i.test(text) || (/ERR_FAILED/i.test(text) && window.isDestroyed())
    if (!isInterrupted) throw error
    log(`Window load interrupted (ignored): ${error}`)
  }
}
