// Replaces Electron's `session`: the permissions, request headers and user agent of all pages.
import { EventEmitter } from 'node:events'
import type { Session } from 'electron'
import { app } from './app'
import { closeAllConnections } from './net'
import { protocol } from './private-scheme'
import { WebRequest } from './web-request'

type Permission = Parameters<NonNullable<Parameters<Session['setPermissionRequestHandler']>[0]>>[1]

type PermissionHandler = (
  webContents: object,
  permission: Permission,
  callback: (granted: boolean) => void,
  details: object,
) => void

type CheckHandler = (
  webContents: object | null,
  permission: Permission,
  requestingOrigin: string,
  details: object,
) => boolean

type SupportedFunction =
  'closeAllConnections' | 'getUserAgent' | 'setUserAgent' | 'addWordToSpellCheckerDictionary'

class BrowserSession extends EventEmitter implements Pick<Session, SupportedFunction> {
  readonly protocol = protocol
  readonly webRequest = new WebRequest(() => this.emit('rules-changed'))
  #permissionHandler: PermissionHandler | null = null
  #checkHandler: CheckHandler | null = null
  #userAgent: string | undefined

  setPermissionRequestHandler(handler: PermissionHandler | null): void {
    this.#permissionHandler = handler
  }

  /** Passes a permission request to the program's handler. Without one, all requests are granted. */
  requestPermission(webContents: object, permission: Permission, details: object): Promise<boolean> {
    return new Promise(resolve => {
      if (this.#permissionHandler) this.#permissionHandler(webContents, permission, resolve, details)
      else resolve(true)
    })
  }

  setPermissionCheckHandler(handler: CheckHandler | null): void {
    this.#checkHandler = handler
  }

  /** Returns whether the program's handler grants a permission check. Without one, all checks are granted. */
  checkPermission(webContents: object, permission: Permission, origin: string, details: object): boolean {
    return this.#checkHandler?.(webContents, permission, origin, details) ?? true
  }

  /** The words that the user has added to the dictionary. */
  readonly learnedWords = new Set<string>()
  addWordToSpellCheckerDictionary(word: string): boolean {
    this.learnedWords.add(word)
    return true
  }

  /** Closes the connections of `net.request`, but not those of `net.fetch` or of pages. */
  async closeAllConnections(): Promise<void> {
    closeAllConnections()
  }

  getUserAgent(): string {
    return this.#userAgent ?? app.userAgentFallback
  }

  setUserAgent(userAgent: string): void {
    this.#userAgent = userAgent
  }
}

const defaultSession = new BrowserSession()

export const session = {
  get defaultSession() {
    if (!app.isReady()) throw new Error('Session can only be received when app is ready')
    return defaultSession
  },
  fromPartition: () => session.defaultSession,
}
