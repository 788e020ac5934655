// What the page can do where it runs. Nothing else asks whether this is a browser or the desktop shell.
import type { WindowBridge } from '../../../bridge/window-bridge'

declare global {
  interface Window {
    vantri?: WindowBridge
  }
}

/** What the shell offers; nothing in a browser. */
export function getBridge(): WindowBridge | undefined {
  return window.vantri
}

export function isDesktopApp(): boolean {
  return getBridge() !== undefined
}

/** What the service is told about the kind of client. */
export function getAppName(): 'desktop' | 'web' {
  return isDesktopApp() ? 'desktop' : 'web'
}

export async function getAppVersion(): Promise<string> {
  return __APP_VERSION__
}
