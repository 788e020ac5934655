// What the page can do where it runs. Nothing else asks whether this is a browser or the desktop shell.

/** What the shell offers its pages; absent in a browser. */
export interface WindowBridge {
  /** Tells the shell something; it does not answer. */
  send?: (notice: string, ...values: unknown[]) => void
  /** Asks the shell something. */
  invoke?: (request: string, ...values: unknown[]) => Promise<unknown>
  /** Takes a notice of the shell. Each has one listener: the latest. */
  receive?: (notice: string, listener: (...values: unknown[]) => void) => void
  removeAllListeners?: (notice: string) => void
  getPartnerId?: () => Promise<string>
  clipboard?: { writeText: (text: string) => void }
  channels?: {
    getCurrentChannel?: () => Promise<string | null>
    getBuildEnv?: () => Promise<string | null>
  }
}

declare global {
  interface Window {
    vantri?: WindowBridge
  }
}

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
