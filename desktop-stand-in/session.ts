// What all pages share: their permissions, the headers of their requests, their name to servers.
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

type Offered = 'closeAllConnections' | 'getUserAgent' | 'setUserAgent' | 'addWordToSpellCheckerDictionary'

class BrowserSession extends EventEmitter implements Pick<Session, Offered> {
  readonly protocol = protocol
  readonly webRequest = new WebRequest(() => this.emit('rules-changed'))
  #permissionHandler: PermissionHandler | null = null
  #checkHandler: CheckHandler | null = null
  #userAgent: string | undefined

  setPermissionRequestHandler(handler: PermissionHandler | null): void {
    this.#permissionHandler = handler
  }

  /** Without a handler everything is granted. */
  requestPermission(webContents: object, permission: Permission, details: object): Promise<boolean> {
    return new Promise(resolve => {
      if (this.#permissionHandler) this.#permissionHandler(webContents, permission, resolve, details)
      else resolve(true)
    })
  }

  setPermissionCheckHandler(handler: CheckHandler | null): void {
    this.#checkHandler = handler
  }

  /** Without a handler every check is granted. */
  checkPermission(webContents: object, permission: Permission, origin: string, details: object): boolean {
    return this.#checkHandler?.(webContents, permission, origin, details) ?? true
  }

  /** The words that the person has taught the spelling checker. */
  readonly learnedWords = new Set<string>()
  addWordToSpellCheckerDictionary(word: string): boolean {
    this.learnedWords.add(word)
    return true
  }

  /** Those of the program itself. */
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
