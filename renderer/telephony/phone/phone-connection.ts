// Keeps the softphone registered: it reconnects after lost connections, rejected registrations, sleep and changed
// passwords. Calls survive this: a client with a connected call gets a new connection instead of being replaced.
import { QueryObserver } from '@tanstack/react-query'
import { getDefaultStore } from 'jotai'
import { queryClient } from '@/core/cache/query-client'
import { isMissingScriptError, reloadForMissingScript } from '@/core/page/missing-script'
import { getAppVersion, isDesktopApp } from '@/core/platform/platform'
import type { ApiFamilies } from '@/core/service/api-families'
import type { SipConnectionInfo } from '@/core/service/extensions'
import { isSessionExpired } from '@/core/session/session-expiry'
import { createUserLogger } from '@/core/session/use-logger'
import { getCalls } from '../calls/call-list'
import { hasCallEnded, isSoftphoneCall } from '../calls/call-rules'
import { sameSipCredentials } from '../sip/credentials'
import type { MicrophoneSource, SipClient, SipClientEvents } from '../sip/sip-client'
import {
  SipRegistrationState,
  sipInstanceAtom,
  sipRegistrationErrorAtom,
  sipRegistrationStateAtom,
  TransportConnectionState,
  transportConnectionStateAtom,
} from '../sip/sip-state'
import { sipConnectionInfoQuery } from './sip-connection-info'

type CallEvents = Pick<
  SipClientEvents,
  'onInvite' | 'onCallStateChange' | 'onCallProgress' | 'onPresenceChange'
>

interface PhoneConnectionOptions {
  api: ApiFamilies
  extensionId: number
  microphone: MicrophoneSource
  callEvents: CallEvents
  /** Called when a new client has replaced the old one. It has no calls yet. */
  onReplaced: () => void
}

const FIRST_DELAY_MS = 2_000
const MAX_DELAY_MS = 30_000
/** A registration that is lost sooner counts as another failure, to avoid flooding a PBX that has problems. */
const STABLE_MS = 30_000

const store = getDefaultStore()
const logger = createUserLogger('Webphone')
const clientLogger = createUserLogger('SipClient')

/** The SIP connection of the softphone. Connects when it is created, and reconnects by itself until it is closed. */
export class PhoneConnection {
  /** The client that is connected, or was last. */
  #client: SipClient | undefined
  /** The next client, while it connects. */
  #candidate: SipClient | undefined
  #info: SipConnectionInfo | undefined
  #attempt = 0
  #isConnecting = false
  #attemptedAt = Number.NEGATIVE_INFINITY
  #registeredAt: number | undefined
  #failures = 0
  #retryTimer: ReturnType<typeof setTimeout> | undefined
  readonly #unsubscribe: () => void

  constructor(private readonly options: PhoneConnectionOptions) {
    store.set(sipRegistrationStateAtom, SipRegistrationState.Initial)
    store.set(transportConnectionStateAtom, TransportConnectionState.INITIAL)
    store.set(sipRegistrationErrorAtom, null)
    const controller = new AbortController()
    window.addEventListener('online', () => this.#handleOnline(), { signal: controller.signal })
    const query = sipConnectionInfoQuery(options.api.extensions, options.extensionId)
    const unsubscribe = new QueryObserver(queryClient, query).subscribe(({ data }) =>
      this.#handleCredentials(data),
    )
    this.#unsubscribe = () => {
      controller.abort()
      unsubscribe()
    }
    void this.#connect()
  }

  /** Reconnects immediately, even during another attempt. */
  reconnect(): void {
    this.#failures = 0
    this.#reconnectNow()
  }

  /** Ends all calls and disconnects. `reconnect` connects again. */
  disconnect(): void {
    this.#attempt++
    this.#cancelRetry()
    void this.#candidate?.dispose()
    void this.#client?.dispose()
    this.#registeredAt = undefined
    store.set(sipInstanceAtom, undefined)
    store.set(sipRegistrationStateAtom, SipRegistrationState.Terminated)
    store.set(transportConnectionStateAtom, TransportConnectionState.DISCONNECTED)
    store.set(sipRegistrationErrorAtom, null)
  }

  close(): void {
    this.#unsubscribe()
    this.disconnect()
  }

  /** Called when the browser is online again, possibly on another network. */
  #handleOnline(): void {
    if (this.#registeredAt !== undefined) this.#client?.checkConnection()
    else this.reconnect()
  }

  /** Reconnects if the credentials have changed. During a call, this waits until the PBX rejects the old ones. */
  #handleCredentials(info: SipConnectionInfo | undefined): void {
    const isOutdated = info && this.#info && !sameSipCredentials(info, this.#info)
    if (isOutdated && !this.#isConnecting && !hasSoftphoneCalls()) this.#reconnectNow()
  }

  #reconnectNow(): void {
    this.#cancelRetry()
    this.#attemptedAt = performance.now()
    if (!this.#reuseClientWithCalls()) void this.#connect()
  }

  /**
   * Registers or reconnects the current client if it has calls, which a new client would end. Returns whether it has
   * any.
   */
  #reuseClientWithCalls(): boolean {
    const client = this.#client
    if (client?.isConnected() && hasSoftphoneCalls()) client.register()
    else if (client?.isTalking) client.reconnect()
    else return false
    return true
  }

  #cancelRetry(): void {
    clearTimeout(this.#retryTimer)
    this.#retryTimer = undefined
  }

  async #connect(): Promise<void> {
    const attempt = ++this.#attempt
    this.#isConnecting = true
    void this.#candidate?.dispose()
    this.#candidate = undefined
    try {
      const [info, { SipClient }, version] = await Promise.all([
        this.#fetchCredentials(),
        import('../sip/sip-client'),
        getAppVersion(),
      ])
      if (attempt !== this.#attempt) return
      this.#info = info
      const isInUse = () => client === this.#client && client.isConnected()
      const client: SipClient = new SipClient(
        {
          connectionInfo: info,
          userAgentString: `${isDesktopApp() ? 'WebPhone(DesktopApp)' : 'WebPhone'}/${version}`,
          microphone: this.options.microphone,
          logger: clientLogger,
        },
        {
          ...this.options.callEvents,
          onTransportConnected: () => this.#handleConnected(client),
          onTransportDisconnected: error => this.#handleDisconnected(client, error),
          onRegistrationChange: state => isInUse() && this.#handleRegistrationChange(state),
          onRegistrationRejected: error => isInUse() && this.#handleError(error),
        },
      )
      this.#candidate = client
    } catch (error) {
      if (attempt !== this.#attempt) return
      logger.warn('SIP client initialization failed', { extensionId: this.options.extensionId, error })
      this.#handleError(toError(error))
      if (isMissingScriptError(error)) void reloadForMissingScript(error)
    }
  }

  /**
   * Fetches the credentials again, because the password or the server may have changed. Returns the cached ones if the
   * service is unavailable.
   */
  async #fetchCredentials(): Promise<SipConnectionInfo> {
    const { api, extensionId } = this.options
    const query = sipConnectionInfoQuery(api.extensions, extensionId)
    try {
      return await queryClient.fetchQuery({ ...query, staleTime: 0 })
    } catch (error) {
      // The PBX may be available even if the service isn't.
      const cachedInfo = queryClient.getQueryData(query.queryKey)
      if (!cachedInfo || isClientErrorResponse(error) || isSessionExpired()) throw error
      return cachedInfo
    }
  }

  #handleConnected(client: SipClient): void {
    logger.info('SIP transport connected')
    const previous = this.#client
    if (client !== previous) {
      this.#candidate = undefined
      // A call started while the new client was connecting. Replacing the old client would end it.
      if (this.#reuseClientWithCalls()) return void client.dispose()
      this.#client = client
      store.set(sipInstanceAtom, client)
      void previous?.dispose()
      this.options.onReplaced()
    }
    store.set(transportConnectionStateAtom, TransportConnectionState.CONNECTED)
  }

  #handleDisconnected(client: SipClient, error: Error): void {
    if (client === this.#candidate) {
      this.#candidate = undefined
      void client.dispose()
    } else if (client !== this.#client) return
    logger.warn('SIP transport disconnected', { error })
    this.#handleError(error)
  }

  #handleRegistrationChange(state: SipRegistrationState): void {
    store.set(sipRegistrationStateAtom, state)
    if (state === SipRegistrationState.Registered) {
      this.#isConnecting = false
      this.#registeredAt = performance.now()
      store.set(sipRegistrationErrorAtom, null)
    } else if (state === SipRegistrationState.Unregistered) this.#scheduleRetry()
  }

  #handleError(error: Error): void {
    store.set(sipRegistrationErrorAtom, error)
    if (!this.#client?.isConnected()) {
      store.set(transportConnectionStateAtom, TransportConnectionState.DISCONNECTED)
      const state = store.get(sipRegistrationStateAtom)
      const { Initial, Registered, Terminated, Unregistered } = SipRegistrationState
      if (state === Initial) store.set(sipRegistrationStateAtom, Terminated)
      if (state === Registered) store.set(sipRegistrationStateAtom, Unregistered)
    }
    this.#scheduleRetry()
  }

  /** Reconnects immediately after losing a stable registration, and otherwise with increasing delays. */
  #scheduleRetry(): void {
    // One failure may be reported by several events.
    if (this.#retryTimer) return
    const now = performance.now()
    const wasStable = this.#registeredAt !== undefined && now - this.#registeredAt >= STABLE_MS
    this.#failures = wasStable ? 0 : this.#failures + 1
    this.#registeredAt = undefined
    this.#isConnecting = false
    const delay = wasStable ? 0 : getRetryDelay(this.#failures, now - this.#attemptedAt)
    this.#retryTimer = setTimeout(() => this.#reconnectNow(), delay)
  }
}

/**
 * Returns the delay before the next attempt. Subtracts the duration of the last one, and is random so that not all
 * clients reconnect at the same time.
 */
function getRetryDelay(failures: number, elapsed: number): number {
  const step = Math.min(FIRST_DELAY_MS * 2 ** (failures - 1), MAX_DELAY_MS)
  return Math.max(FIRST_DELAY_MS, step * (0.8 + Math.random() * 0.2) - elapsed)
}

function hasSoftphoneCalls(): boolean {
  return [...getCalls().values()].some(call => isSoftphoneCall(call) && !hasCallEnded(call))
}

/** Returns whether the service has responded with a 4xx status. */
function isClientErrorResponse(error: unknown): boolean {
  const status = typeof error === 'object' && error !== null && 'status' in error ? Number(error.status) : 0
  return status >= 400 && status < 500
}

function toError(error: unknown): Error {
  if (error instanceof Error) return error
  const isDescribed = typeof error === 'object' && error !== null && 'message' in error
  return new Error(isDescribed ? String(error.message) : 'The phone could not connect.')
}
