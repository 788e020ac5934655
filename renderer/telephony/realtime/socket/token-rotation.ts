// The service closes a connection when the access token expires with which it was opened. This class fetches new tokens
// in time, with which the connection is then replaced.
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebSocketAnalyticsEvent } from '@/core/analytics/web-socket-events'
import type { Logger } from '@/core/logging/logger'
import {
  adoptStoredTokens,
  canAttemptRefresh,
  readStoredAuthData,
  setRefreshingAuth,
} from '@/core/session/auth-state'
import { getJwtExpiryMs, getJwtIssuedAtMs } from '@/core/session/jwt'
import { getLegacyApiClient } from '@/core/session/service-client'
import { isSessionExpired } from '@/core/session/session-expiry'
import { getApiFamilies } from '@/core/session/use-api'

const ROTATION_LEAD_MS = 60_000
/** A random delay prevents windows that were opened together from sending their requests at the same time. */
const ROTATION_JITTER_MS = 30_000
const ROTATION_RETRY_MS = 5000
const FRESH_TOKEN_WINDOW_MS = 30_000
const CLOCK_SKEW_REPORT_MS = 60_000
/** The longest delay that `setTimeout` accepts (2³¹ − 1 ms). */
const MAX_TIMER_DELAY_MS = 2 ** 31 - 1

export type CredentialCheckResult = 'ok' | 'retry' | 'unauthorized'

interface RotationContext {
  getLogger: () => Logger
  /** Returns the ready state of the socket, if there is one. */
  getSocketState: () => number | undefined
}

export class TokenRotation {
  #handshakeToken = ''
  #handshakeTokenExpiryMs: number | null = null
  #timer: ReturnType<typeof setTimeout> | undefined
  /** How far the clock of this computer is ahead of the server that issues the tokens. */
  #clockSkewMs = 0
  /** When this class requested new tokens. Only tokens that it has requested have a known age. */
  #refreshStartedAtMs: number | undefined
  #freshToken: { token: string; receivedAtMs: number } | undefined
  #hasTrackedClockSkew = false
  #hasTrackedRotationSkipped = false

  constructor(private readonly context: RotationContext) {}

  issuerNowMs(): number {
    return Date.now() - this.#clockSkewMs
  }

  /** Returns whether a connection that is lost now was probably closed because its token expired. */
  isHandshakeTokenEnding(): boolean {
    const expiryMs = this.#handshakeTokenExpiryMs
    return expiryMs !== null && this.issuerNowMs() >= expiryMs - ROTATION_LEAD_MS - ROTATION_JITTER_MS
  }

  recordTokenReceipt(token: string): void {
    const startedAtMs = this.#refreshStartedAtMs
    const now = Date.now()
    this.#refreshStartedAtMs = undefined
    if (startedAtMs === undefined || now - startedAtMs > FRESH_TOKEN_WINDOW_MS) return
    this.#freshToken = { token, receivedAtMs: now }
    const issuedAtMs = getJwtIssuedAtMs(token)
    if (issuedAtMs === null) return
    this.#clockSkewMs = now - issuedAtMs
    if (Math.abs(this.#clockSkewMs) < CLOCK_SKEW_REPORT_MS || this.#hasTrackedClockSkew) return
    this.#hasTrackedClockSkew = true
    const details = { skewMs: this.#clockSkewMs }
    this.#logger.warn('Client clock differs from the token issuer', details)
    telemetry.track(AnalyticsNamespace.WEB_SOCKET, WebSocketAnalyticsEvent.ClockSkew, details)
  }

  /** Schedules the next token refresh. Called with the token of each new connection. */
  scheduleRotateBeforeExpiry(token: string): void {
    this.cancel()
    this.#handshakeToken = token
    const expiryMs = getJwtExpiryMs(token)
    this.#handshakeTokenExpiryMs = expiryMs
    if (expiryMs === null || expiryMs <= this.issuerNowMs()) return
    // With a wrong clock, the remaining time could exceed the lifetime of the token.
    const issuedAtMs = getJwtIssuedAtMs(token) ?? Number.NEGATIVE_INFINITY
    const remainingMs = Math.min(expiryMs - this.issuerNowMs(), expiryMs - issuedAtMs)
    const delayMs = remainingMs - ROTATION_LEAD_MS - Math.floor(Math.random() * ROTATION_JITTER_MS)
    if (delayMs > MAX_TIMER_DELAY_MS) return
    if (this.#isFresh(token) && remainingMs <= ROTATION_LEAD_MS + ROTATION_JITTER_MS) {
      this.#reportShortLife(remainingMs)
      const adopt = () => {
        if (this.context.getSocketState() === WebSocket.OPEN) this.tryAdoptStoredToken()
      }
      this.#timer = setTimeout(adopt, Math.max(0, remainingMs - ROTATION_RETRY_MS))
    } else this.#scheduleRotation(Math.max(0, delayMs))
  }

  cancel(): void {
    clearTimeout(this.#timer)
  }

  /** Uses newer tokens that another window has stored. The listener for token changes then replaces the connection. */
  tryAdoptStoredToken(): boolean {
    const stored = readStoredAuthData().appSessionJwts?.access_token
    const storedExpiryMs = stored && stored !== this.#handshakeToken ? getJwtExpiryMs(stored) : null
    const ownExpiryMs = getJwtExpiryMs(this.#handshakeToken)
    if (storedExpiryMs === null || (ownExpiryMs !== null && ownExpiryMs >= storedExpiryMs)) return false
    this.#logger.info('Newer access token found in storage - rotating')
    return adoptStoredTokens()
  }

  /** Sends an authenticated request, which also refreshes the tokens if necessary. */
  async tryRefreshCredentials(): Promise<CredentialCheckResult> {
    if (isSessionExpired()) return 'unauthorized'
    if (!canAttemptRefresh()) {
      this.#logger.info('Cannot verify credentials now (cooldown or in progress) - will retry')
      return 'retry'
    }
    this.#logger.info('Verifying credentials before reconnect...')
    return this.#runRefresh(async () => {
      const result = await getApiFamilies().auth.verifyConnection()
      if (result.connected) {
        this.#logger.info('Credentials verified')
        return 'ok'
      }
      // If the refresh failed for another reason, the old token is rejected as well, but a retry may succeed.
      const isRejected = isSessionExpired() || getLegacyApiClient().isRefreshTokenRejected()
      if (result.reason === 'unauthorized' && isRejected) {
        this.#logger.info('Credentials rejected - abandoning reconnect (auth failure handled by interceptor)')
        return 'unauthorized'
      }
      this.#logger.info('Credential check failed (network) - will retry')
      return 'retry'
    }).catch(error => {
      this.#logger.error('Credential verification threw', error)
      return 'retry'
    })
  }

  get #logger(): Logger {
    return this.context.getLogger()
  }

  async #onHandshakeTokenNearingExpiry(): Promise<void> {
    const state = this.context.getSocketState()
    if (state === WebSocket.CONNECTING) this.#retryRotateBeforeExpiry()
    if (state !== WebSocket.OPEN || this.tryAdoptStoredToken()) return
    if (!canAttemptRefresh()) {
      this.#logger.info('Handshake token nearing expiry, refresh unavailable - retrying shortly')
      this.#retryRotateBeforeExpiry()
      return
    }
    this.#logger.info('Handshake token nearing expiry - refreshing credentials to rotate connection')
    try {
      const { ok } = await this.#runRefresh(() => getLegacyApiClient().getRefreshToken())
      if (ok) return
      this.#logger.info('Pre-expiry token refresh failed - will retry')
    } catch (error) {
      this.#logger.error('Pre-expiry token refresh failed', error)
    }
    this.#retryRotateBeforeExpiry()
  }

  /**
   * Tries again until shortly before the token expires. After that, the service closes the connection, and reconnecting
   * refreshes the tokens.
   */
  #retryRotateBeforeExpiry(): void {
    const expiryMs = this.#handshakeTokenExpiryMs
    if (expiryMs !== null && this.issuerNowMs() + ROTATION_RETRY_MS < expiryMs) {
      this.#scheduleRotation(ROTATION_RETRY_MS)
    }
  }

  #scheduleRotation(delayMs: number): void {
    this.cancel()
    this.#timer = setTimeout(() => void this.#onHandshakeTokenNearingExpiry(), delayMs)
  }

  /**
   * Runs a task that refreshes the tokens. Prevents other refreshes in the meantime, and marks the received tokens as
   * fresh.
   */
  async #runRefresh<Result>(task: () => Promise<Result>): Promise<Result> {
    setRefreshingAuth(true)
    this.#refreshStartedAtMs = Date.now()
    try {
      return await task()
    } finally {
      this.#refreshStartedAtMs = undefined
      setRefreshingAuth(false)
    }
  }

  #isFresh(token: string): boolean {
    const fresh = this.#freshToken
    return fresh?.token === token && Date.now() - fresh.receivedAtMs <= FRESH_TOKEN_WINDOW_MS
  }

  #reportShortLife(remainingMs: number): void {
    if (this.#hasTrackedRotationSkipped) return
    this.#hasTrackedRotationSkipped = true
    const details = { remainingMs, skewMs: this.#clockSkewMs }
    this.#logger.warn('Refreshed token is already inside the rotation window - not rotating again', details)
    telemetry.track(AnalyticsNamespace.WEB_SOCKET, WebSocketAnalyticsEvent.RotationSkipped, details)
  }
}
