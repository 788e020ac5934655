// The service knows a connection by the access token that it was opened with, and ends it with that token.
// This keeps ahead of it: new tokens in time, and a new connection with them.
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
import { getLegacyApiClient } from '@/core/session/legacy-client'
import { isSessionExpired } from '@/core/session/session-expiry'
import { getApiFamilies } from '@/core/session/use-api'

const ROTATION_LEAD_MS = 60_000
/** Windows that were opened together don't all come at once. */
const ROTATION_JITTER_MS = 30_000
const ROTATION_RETRY_MS = 5000
const FRESH_TOKEN_WINDOW_MS = 30_000
const CLOCK_SKEW_REPORT_MS = 60_000
/** Browsers know no longer delay. */
const MAX_TIMER_DELAY_MS = 2 ** 31 - 1

export type CredentialCheck = 'ok' | 'retry' | 'unauthorized'

interface Surroundings {
  getLogger: () => Logger
  /** The ready state of the socket, if there is one. */
  getSocketState: () => number | undefined
}

export class TokenRotation {
  #handshakeToken = ''
  #handshakeTokenExpiryMs: number | null = null
  #timer: ReturnType<typeof setTimeout> | undefined
  /** How far this machine's clock is ahead of the one that the tokens were issued by. */
  #clockSkewMs = 0
  /** Since when this service itself asks for tokens: only the age of such tokens is known. */
  #refreshStartedAtMs: number | undefined
  #freshToken: { token: string; receivedAtMs: number } | undefined
  #hasTrackedClockSkew = false
  #hasTrackedRotationSkipped = false

  constructor(private readonly surroundings: Surroundings) {}

  issuerNowMs(): number {
    return Date.now() - this.#clockSkewMs
  }

  /** Whether a connection that breaks now has probably been ended with its token. */
  isHandshakeTokenEnding(): boolean {
    const expiryMs = this.#handshakeTokenExpiryMs
    return expiryMs !== null && this.issuerNowMs() >= expiryMs - ROTATION_LEAD_MS - ROTATION_JITTER_MS
  }

  noteTokenReceipt(token: string): void {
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

  /** Called with the token of every new connection. */
  scheduleRotateBeforeExpiry(token: string): void {
    this.cancel()
    this.#handshakeToken = token
    const expiryMs = getJwtExpiryMs(token)
    this.#handshakeTokenExpiryMs = expiryMs
    if (expiryMs === null || expiryMs <= this.issuerNowMs()) return
    // By a wrong clock no token lives longer than it was issued for.
    const issuedAtMs = getJwtIssuedAtMs(token) ?? Number.NEGATIVE_INFINITY
    const remainingMs = Math.min(expiryMs - this.issuerNowMs(), expiryMs - issuedAtMs)
    const delayMs = remainingMs - ROTATION_LEAD_MS - Math.floor(Math.random() * ROTATION_JITTER_MS)
    if (delayMs > MAX_TIMER_DELAY_MS) return
    if (this.#isFresh(token) && remainingMs <= ROTATION_LEAD_MS + ROTATION_JITTER_MS) {
      this.#reportShortLife(remainingMs)
      const adopt = () => {
        if (this.surroundings.getSocketState() === WebSocket.OPEN) this.tryAdoptStoredToken()
      }
      this.#timer = setTimeout(adopt, Math.max(0, remainingMs - ROTATION_RETRY_MS))
    } else this.#wakeIn(Math.max(0, delayMs))
  }

  cancel(): void {
    clearTimeout(this.#timer)
  }

  /** Takes over what another window has bought meanwhile. Whoever follows the tokens then rotates. */
  tryAdoptStoredToken(): boolean {
    const stored = readStoredAuthData().appSessionJwts?.access_token
    const storedExpiryMs = stored && stored !== this.#handshakeToken ? getJwtExpiryMs(stored) : null
    const ownExpiryMs = getJwtExpiryMs(this.#handshakeToken)
    if (storedExpiryMs === null || (ownExpiryMs !== null && ownExpiryMs >= storedExpiryMs)) return false
    this.#logger.info('Newer access token found in storage - rotating')
    return adoptStoredTokens()
  }

  /** One authenticated request, which also renews the tokens where that is due. */
  async tryRefreshCredentials(): Promise<CredentialCheck> {
    if (isSessionExpired()) return 'unauthorized'
    if (!canAttemptRefresh()) {
      this.#logger.info('Cannot verify credentials now (cooldown or in progress) - will retry')
      return 'retry'
    }
    this.#logger.info('Verifying credentials before reconnect...')
    return this.#whileRefreshing(async () => {
      const answer = await getApiFamilies().auth.verifyConnection()
      if (answer.connected) {
        this.#logger.info('Credentials verified')
        return 'ok'
      }
      // A refresh that merely failed leaves the old token refused as well.
      const isRejected = isSessionExpired() || getLegacyApiClient().isRefreshTokenRejected()
      if (answer.reason === 'unauthorized' && isRejected) {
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
    return this.surroundings.getLogger()
  }

  async #onHandshakeTokenNearingExpiry(): Promise<void> {
    const state = this.surroundings.getSocketState()
    if (state === WebSocket.CONNECTING) this.#retryRotateBeforeExpiry()
    if (state !== WebSocket.OPEN || this.tryAdoptStoredToken()) return
    if (!canAttemptRefresh()) {
      this.#logger.info('Handshake token nearing expiry, refresh unavailable - retrying shortly')
      this.#retryRotateBeforeExpiry()
      return
    }
    this.#logger.info('Handshake token nearing expiry - refreshing credentials to rotate connection')
    try {
      const { ok } = await this.#whileRefreshing(() => getLegacyApiClient().getRefreshToken())
      if (ok) return
      this.#logger.info('Pre-expiry token refresh failed - will retry')
    } catch (error) {
      this.#logger.error('Pre-expiry token refresh failed', error)
    }
    this.#retryRotateBeforeExpiry()
  }

  /** Up to the last seconds. After that the service ends the connection, and the way back renews the tokens. */
  #retryRotateBeforeExpiry(): void {
    const expiryMs = this.#handshakeTokenExpiryMs
    if (expiryMs !== null && this.issuerNowMs() + ROTATION_RETRY_MS < expiryMs) {
      this.#wakeIn(ROTATION_RETRY_MS)
    }
  }

  #wakeIn(delayMs: number): void {
    this.cancel()
    this.#timer = setTimeout(() => void this.#onHandshakeTokenNearingExpiry(), delayMs)
  }

  /** Nobody else refreshes meanwhile, and tokens that arrive count as fresh. */
  async #whileRefreshing<Result>(task: () => Promise<Result>): Promise<Result> {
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
