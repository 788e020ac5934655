// Keeps the softphone registered: it reconnects after lost connections, rejected registrations, sleep and changed
// passwords. Calls survive this: a client with a connected call gets a new connection instead of being replaced.
import { QueryObserver } from '@tanstack/react-query'
import { getDefaultStore } from 'jotai'
import { queryClient } from '@/core/cache/query-client'
import { isMissingScript, startAnewFor } from '@/core/page/missing-script'
import { getAppVersion, isDesktopApp } from '@/core/platform/platform'
import type { ApiFamilies } from '@/core/service/api-families'
import type { SipConnectionInfo } from '@/core/service/extensions'
import { isSessionExpired } from '@/core/session/session-expiry'
import { createUserLogger } from '@/core/session/use-logger'
import { getCalls } from '../calls/call-list'
import { hasEnded, isSoftphoneCall } from '../calls/call-rules'
import { sameSipCredentials } from '../sip/credentials'
import type { CallMicrophone, SipClient, SipClientEvents } from '../sip/sip-client'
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
  microphone: CallMicrophone
  callEvents: CallEvents
  /** Called when a new client has replaced the old one. It has no calls yet. */
  onReplaced: () => void
}

const FIRST_WAIT_MS = 2_000
const LONGEST_WAIT_MS = 30_000
/** A registration that is lost sooner counts as another failure, to avoid flooding a PBX that has problems. */
const STABLE_MS = 30_000

const store = getDefaultStore()
const logger = createUserLogger('Webphone')
const clientLogger = createUserLogger('SipClient')

export class PhoneConnection {
  /** The client that is connected, or was last. */
  #client: SipClient | undefined
  /** The next client, while it connects. */
  #candidate: SipClient | undefined
  #info: SipConnectionInfo | undefined
  #attempt = 0
  #isTrying = false
  #triedAt = 0
  #registeredAt: number | undefined
  #failures = 0
  #retryTimer: ReturnType<typeof setTimeout> | undefined
  readonly #unfollow: () => void

  constructor(private readonly options: PhoneConnectionOptions) {
    store.set(sipRegistrationStateAtom, SipRegistrationState.Initial)
    store.set(transportConnectionStateAtom, TransportConnectionState.INITIAL)
    store.set(sipRegistrationErrorAtom, null)
    const listening = new AbortController()
    window.addEventListener('online', () => this.#wake(), { signal: listening.signal })
    const query = sipConnectionInfoQuery(options.api.extensions, options.extensionId)
    const unsubscribe = new QueryObserver(queryClient, query).subscribe(({ data }) => this.#compare(data))
    this.#unfollow = () => {
      listening.abort()
      unsubscribe()
    }
    void this.#connect()
  }

  /** Reconnects immediately, even during another attempt. */
  reconnect(): void {
    this.#failures = 0
    this.#renew()
  }

  /** Ends all calls and disconnects. `reconnect` connects again. */
  leave(): void {
    this.#attempt++
    this.#stopWaiting()
    void this.#candidate?.dispose()
    void this.#client?.dispose()
    this.#registeredAt = undefined
    store.set(sipInstanceAtom, undefined)
    store.set(sipRegistrationStateAtom, SipRegistrationState.Terminated)
    store.set(transportConnectionStateAtom, TransportConnectionState.DISCONNECTED)
    store.set(sipRegistrationErrorAtom, null)
  }

  close(): void {
    this.#unfollow()
    this.leave()
  }

  /** Called when the browser is online again, possibly on another network. */
  #wake(): void {
    if (this.#registeredAt !== undefined) this.#client?.checkConnection()
    else this.reconnect()
  }

  /** Reconnects if the credentials have changed. During a call, this waits until the PBX rejects the old ones. */
  #compare(info: SipConnectionInfo | undefined): void {
    const isOutdated = info && this.#info && !sameSipCredentials(info, this.#info)
    if (isOutdated && !this.#isTrying && !hasSoftphoneCalls()) this.#renew()
  }

  #renew(): void {
    this.#stopWaiting()
    this.#triedAt = Date.now()
    if (!this.#keepCalls()) void this.#connect()
  }

  /**
   * Registers or reconnects the current client if it has calls, which a new client would end. Returns whether it has
   * any.
   */
  #keepCalls(): boolean {
    const client = this.#client
    if (client?.isConnected() && hasSoftphoneCalls()) client.register()
    else if (client?.isTalking) client.reconnect()
    else return false
    return true
  }

  #stopWaiting(): void {
    clearTimeout(this.#retryTimer)
    this.#retryTimer = undefined
  }

  async #connect(): Promise<void> {
    const attempt = ++this.#attempt
    this.#isTrying = true
    void this.#candidate?.dispose()
    this.#candidate = undefined
    try {
      const [info, { SipClient }, version] = await Promise.all([
        this.#askForCredentials(),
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
          onTransportConnected: () => this.#adopt(client),
          onTransportDisconnected: error => this.#lose(client, error),
          onRegistrationChange: state => isInUse() && this.#followRegistration(state),
          onRegistrationRejected: error => isInUse() && this.#fail(error),
        },
      )
      this.#candidate = client
    } catch (error) {
      if (attempt !== this.#attempt) return
      logger.warn('SIP client initialization failed', { extensionId: this.options.extensionId, error })
      this.#fail(toError(error))
      if (isMissingScript(error)) void startAnewFor(error)
    }
  }

  /** Always fetches the credentials again, because the password or the server may have changed. */
  async #askForCredentials(): Promise<SipConnectionInfo> {
    const { api, extensionId } = this.options
    const query = sipConnectionInfoQuery(api.extensions, extensionId)
    try {
      return await queryClient.fetchQuery({ ...query, staleTime: 0 })
    } catch (error) {
      // The PBX may be available even if the service isn't.
      const known = queryClient.getQueryData(query.queryKey)
      if (!known || isRefusal(error) || isSessionExpired()) throw error
      return known
    }
  }

  #adopt(client: SipClient): void {
    logger.info('SIP transport connected')
    const previous = this.#client
    if (client !== previous) {
      this.#candidate = undefined
      // A call started while the new client was connecting. Replacing the old client would end it.
      if (this.#keepCalls()) return void client.dispose()
      this.#client = client
      store.set(sipInstanceAtom, client)
      void previous?.dispose()
      this.options.onReplaced()
    }
    store.set(transportConnectionStateAtom, TransportConnectionState.CONNECTED)
  }

  #lose(client: SipClient, error: Error): void {
    if (client === this.#candidate) {
      this.#candidate = undefined
      void client.dispose()
    } else if (client !== this.#client) return
    logger.warn('SIP transport disconnected', { error })
    this.#fail(error)
  }

  #followRegistration(state: SipRegistrationState): void {
    store.set(sipRegistrationStateAtom, state)
    if (state === SipRegistrationState.Registered) {
      this.#isTrying = false
      this.#registeredAt = Date.now()
      store.set(sipRegistrationErrorAtom, null)
    } else if (state === SipRegistrationState.Unregistered) this.#retryLater()
  }

  #fail(error: Error): void {
    store.set(sipRegistrationErrorAtom, error)
    if (!this.#client?.isConnected()) {
      store.set(transportConnectionStateAtom, TransportConnectionState.DISCONNECTED)
      const state = store.get(sipRegistrationStateAtom)
      const { Initial, Registered, Terminated, Unregistered } = SipRegistrationState
      if (state === Initial) store.set(sipRegistrationStateAtom, Terminated)
      if (state === Registered) store.set(sipRegistrationStateAtom, Unregistered)
    }
    this.#retryLater()
  }

  /** Reconnects immediately after losing a stable registration, and otherwise with increasing delays. */
  #retryLater(): void {
    // One failure may be reported by several events.
    if (this.#retryTimer) return
    const now = Date.now()
    const wasStable = this.#registeredAt !== undefined && now - this.#registeredAt >= STABLE_MS
    this.#failures = wasStable ? 0 : this.#failures + 1
    this.#registeredAt = undefined
    this.#isTrying = false
    const wait = wasStable ? 0 : findWait(this.#failures, now - this.#triedAt)
    this.#retryTimer = setTimeout(() => this.#renew(), wait)
  }
}

/**
 * Returns the delay before the next attempt. Subtracts the duration of the last one, and is random so that not all
 * clients reconnect at the same time.
 */
function findWait(failures: number, elapsed: number): number {
  const step = Math.min(FIRST_WAIT_MS * 2 ** (failures - 1), LONGEST_WAIT_MS)
  return Math.max(FIRST_WAIT_MS, step * (0.8 + Math.random() * 0.2) - elapsed)
}

function hasSoftphoneCalls(): boolean {
  return [...getCalls().values()].some(call => isSoftphoneCall(call) && !hasEnded(call))
}

/** Returns whether the service has responded with a 4xx status. */
function isRefusal(error: unknown): boolean {
  const status = typeof error === 'object' && error !== null && 'status' in error ? Number(error.status) : 0
  return status >= 400 && status < 500
}

function toError(error: unknown): Error {
  if (error instanceof Error) return error
  const isDescribed = typeof error === 'object' && error !== null && 'message' in error
  return new Error(isDescribed ? String(error.message) : 'The phone could not connect.')
}
