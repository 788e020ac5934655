// Detects whether the page runs in a browser or in the desktop app. Other modules must use these functions for that.
import type { WindowBridge } from '../../../bridge/window-bridge'

declare global {
  interface Window {
    vantri?: WindowBridge
  }
}

/** Returns the functions that the desktop shell provides, or undefined in a browser. */
export function getShellBridge(): WindowBridge | undefined {
  return window.vantri
}

export function isDesktopApp(): boolean {
  return getShellBridge() !== undefined
}

/** Returns the name of the app for requests to the service. */
export function getAppKind(): 'desktop' | 'web' {
  return isDesktopApp() ? 'desktop' : 'web'
}

export async function getAppVersion(): Promise<string> {
  return __APP_VERSION__
}
