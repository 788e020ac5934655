// The SIP user agent of the softphone: registers an extension at its PBX and manages its calls. It makes no decisions
// about calls. After a lost connection, its owner must call `reconnect` or create a new client.
import {
  type Invitation,
  type Inviter,
  type LogLevel,
  Registerer,
  RegistererState,
  RequestPendingError,
  type URI,
  UserAgent,
  type UserAgentOptions,
  Web,
} from 'sip.js'
import { SipClientAnalyticsEvent } from '@/core/analytics/sip-client-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { isClickToCallId } from '@/core/formats/click-to-call'
import type { Logger } from '@/core/logging/logger'
import { maskDigitRuns } from '@/core/logging/private-data'
import { PBX_PORT } from '@/core/platform/content-security-policy'
import { BUILD_ENVIRONMENT } from '@/core/platform/environment'
import type { SipConnectionInfo } from '@/core/service/extensions'
import { repeatUnansweredEndRequests } from './call-end-requests'
import { CallMedia } from './call-media'
import { selectRegistrationServer } from './credentials'
import { escapeDisplayName } from './display-name'
import { SipHeartbeat } from './heartbeat'
import { handleInvalidRequests } from './invalid-requests'
import { OutgoingSession } from './outgoing-session'
import { failCallChangesOfLostConnection } from './pending-call-changes'
import type { PresenceState } from './presence'
import { PresenceSubscriptions } from './presence-subscriptions'
import { SipAuthenticationError } from './sip-authentication-error'
import { SipCall, type SipSessionState } from './sip-call'
import { wait } from './timing'

/** A new incoming call. */
export interface IncomingInvite {
  call: SipCall
  isClickToCall: boolean
  /** Whether the caller expects the phone to answer automatically. */
  isPageOrIntercom: boolean
  queueId: string | undefined
}

/** Events of the client. None is called after `dispose`. */
export interface SipClientEvents {
  onTransportConnected: () => void
  /** The connection was lost or could not be opened. */
  onTransportDisconnected: (error: Error) => void
  onRegistrationChange: (state: `${RegistererState}`) => void
  onRegistrationRejected: (error: Error) => void
  onInvite: (invite: IncomingInvite) => void
  onCallStateChange: (call: SipCall, state: SipSessionState) => void
  onCallProgress: (call: SipCall) => void
  onPresenceChange: (target: string, presence: PresenceState) => void
}

/** The microphone for all calls. */
export interface MicrophoneSource {
  /** Rejects if there is no microphone. */
  open: () => Promise<void>
  /** Returns a separate track for each call. */
  copy: () => MediaStreamTrack
}

interface SipClientOptions {
  connectionInfo: SipConnectionInfo
  /** Name and version of the app, which the PBX receives. */
  userAgentString: string
  microphone: MicrophoneSource
  logger: Logger
}

interface OutgoingCall {
  callUuid: string
  target: string
  name: string | null
  /** The number that the remote party sees. */
  callerId: string | undefined
}

const CONNECTION_TIMEOUT_S = 30
/** The PBX decides how long an incoming call rings, so this limit is never reached. */
const NO_ANSWER_TIMEOUT_S = 60_000
/** A refresh must finish before the registration expires, even if timers are delayed. */
const REFRESH_AT_PERCENT = 80
const AUTHENTICATION_ERRORS = [401, 403, 407]
const UNREGISTER_TIMEOUT_MS = 2_000
const RECENTLY_ENDED_MS = 60_000
/** The Call-ID begins with the uuid by which the PBX identifies the call everywhere. */
const UUID_LENGTH = 36
/** All clients of this page use this host, because the library drops responses to requests with another one. */
const VIA_HOST = `${crypto.randomUUID()}.invalid`

const isProduction = BUILD_ENVIRONMENT === 'production'

export class SipClient {
  readonly #userAgent: UserAgent
  readonly #calls = new Map<string, SipCall>()
  readonly #endedAt = new Map<string, number>()
  readonly #presences: PresenceSubscriptions
  #registerer: Registerer | undefined
  /** Identifies the connection in analytics events. */
  #registrationId = ''
  #heartbeat: SipHeartbeat | undefined
  #attempt = 0
  #isLost = false
  #isDisposed = false

  constructor(
    private readonly options: SipClientOptions,
    private readonly events: SipClientEvents,
  ) {
    const { logger } = options
    this.#userAgent = new UserAgent({
      ...createUserAgentOptions(options),
      delegate: {
        onConnect: () => this.#unlessDisposed(() => this.#handleConnected()),
        onDisconnect: error => this.#handleDisconnected(error ?? new Error('The connection was closed.')),
        onInvite: invitation => this.#unlessDisposed(() => this.#handleInvitation(invitation)),
      },
    })
    handleInvalidRequests(this.#userAgent)
    this.#presences = new PresenceSubscriptions(
      this.#userAgent,
      target => this.#toUri(target),
      logger,
      (target, presence) => this.#unlessDisposed(() => events.onPresenceChange(target, presence)),
    )
    void this.#waitForConnection(this.#userAgent.start())
  }

  isConnected(): boolean {
    return !this.#isDisposed && !this.#isLost && this.#userAgent.isConnected()
  }

  /** Whether a call is connected, even if the connection to the PBX is lost. */
  get isTalking(): boolean {
    return [...this.#calls.values()].some(call => call.isEstablished)
  }

  /** Opens a new connection. Connected calls continue as long as the PBX knows them. */
  reconnect(): void {
    // The old connection may be dead, or still opening over a network that is gone. It must not delay the new one.
    this.#userAgent.transport.disconnect().catch(() => {})
    this.#isLost = false
    void this.#waitForConnection(this.#userAgent.reconnect())
  }

  /** Registers again over the current connection. */
  register(): void {
    this.#sendRegistration().catch(error => this.#handleRegistrationFailure(error))
  }

  /** Checks immediately whether the connection still works, because the user is waiting for the PBX. */
  checkConnection(): void {
    this.#heartbeat?.sendPing(true)
  }

  getCall(callUuid: string): SipCall | undefined {
    return this.#calls.get(callUuid)
  }

  /** Returns whether the call has ended within the last minute. */
  hadCall(callUuid: string): boolean {
    return Date.now() - (this.#endedAt.get(callUuid) ?? Number.NEGATIVE_INFINITY) < RECENTLY_ENDED_MS
  }

  /** Starts a call. Resolves once the INVITE was sent. */
  async startCall({ callUuid, target, name, callerId }: OutgoingCall): Promise<void> {
    // The PBX uses the Call-ID to identify the call, as it does for incoming calls.
    const params = { callId: callUuid, toDisplayName: escapeDisplayName(name ?? '') }
    const inviter = new OutgoingSession(this.#userAgent, this.#toUri(target), {
      params,
      ...(callerId && { extraHeaders: [`X-CALLER-ID: ${callerId.replace(/\s/g, '')}`] }),
    })
    const call = this.#addCall(callUuid, inviter)
    const { logger } = this.options
    logger.info('Sending INVITE', { callUuid })
    telemetry.track(AnalyticsNamespace.SIP_CLIENT, SipClientAnalyticsEvent.CallPlaced, {
      direction: 'outbound',
      callUuid,
      transport: 'softphone',
    })
    try {
      await inviter.invite({
        requestDelegate: {
          onProgress: ({ message }) => void call.handleProgress(message),
        },
      })
      // If the connection is silently lost, the user must soon learn that the call can't be placed.
      this.checkConnection()
    } catch (error) {
      telemetry.track(AnalyticsNamespace.SIP_CLIENT, SipClientAnalyticsEvent.StartCallFailure, {
        call_uuid: callUuid,
      })
      // The user may hang up while the browser asks for the microphone. This is no error.
      if (!call.wasEndedHere) throw error
      logger.info('Error ignored - call was canceled', { callUuid, error })
    }
  }

  /** Transfers a call to another number. `onLateFailure` is called if this fails after the promise has resolved. */
  async transferCall(call: SipCall, target: string, onLateFailure: () => void): Promise<void> {
    await call.transfer(this.#toUri(target), onLateFailure)
  }

  /** Watches the presence of a target: the number of a parking lot with its prefix, or the uuid of an extension. */
  watchPresence(target: string): void {
    if (this.isConnected()) this.#presences.watch(target)
  }

  /** Ends all calls, unregisters and disconnects. */
  async dispose(): Promise<void> {
    if (this.#isDisposed) return
    this.options.logger.info('Disposing SipClient')
    this.#isDisposed = true
    this.#heartbeat?.stop()
    for (const call of this.#calls.values()) call.close()
    this.#calls.clear()
    try {
      if (this.#userAgent.isConnected()) {
        this.#presences.stop()
        await Promise.race([this.#registerer?.dispose(), wait(UNREGISTER_TIMEOUT_MS)])
      }
      await this.#userAgent.stop()
    } catch (error) {
      telemetry.track(AnalyticsNamespace.SIP_CLIENT, SipClientAnalyticsEvent.UnregFailure)
      this.options.logger.error('Failed to dispose SipClient', error)
    }
  }

  #handleConnected(): void {
    const { transport } = this.#userAgent
    if (transport instanceof Web.Transport) {
      this.#heartbeat = new SipHeartbeat(
        {
          ws: transport.ws,
          send: message => transport.send(message),
          sendOptions: () => this.#sendOptions(),
          register: () => this.register(),
        },
        () => this.isTalking,
        () => this.#handleDisconnected(new Error('The PBX does not answer.')),
      )
    }
    this.#registrationId = crypto.randomUUID()
    this.events.onTransportConnected()
    this.#sendRegistration()
      .catch(error => {
        if (!(error instanceof RequestPendingError)) throw error
        // The response to the pending registration was lost with the former connection.
        void this.#registerer?.dispose()
        this.#registerer = undefined
        return this.#sendRegistration()
      })
      .catch(error => this.#handleRegistrationFailure(error))
    repeatUnansweredEndRequests(this.#userAgent)
    failCallChangesOfLostConnection(this.#userAgent)
    for (const call of this.#calls.values()) if (call.isEstablished) void call.renew()
  }

  #sendOptions(): void {
    const { userAgentCore, configuration } = this.#userAgent
    const pbx = UserAgent.makeURI(`sip:${this.options.connectionInfo.domain}`)
    if (!pbx) return
    const request = userAgentCore.makeOutgoingRequestMessage('OPTIONS', pbx, configuration.uri, pbx, {})
    userAgentCore.request(request)
  }

  async #waitForConnection(connection: Promise<void>): Promise<void> {
    const attempt = ++this.#attempt
    try {
      await connection
    } catch (error) {
      if (this.#isDisposed || attempt !== this.#attempt) return
      telemetry.track(AnalyticsNamespace.SIP_CLIENT, SipClientAnalyticsEvent.WssConnFailure)
      this.options.logger.warn('Failed to start UserAgent', { error })
      this.#handleDisconnected(error instanceof Error ? error : new Error(String(error)))
    }
  }

  #handleDisconnected(error: Error): void {
    if (this.#isLost) return
    this.#isLost = true
    this.#heartbeat?.stop()
    this.#heartbeat = undefined
    for (const call of this.#calls.values()) {
      // Unanswered calls can't continue, because their responses are sent to this connection.
      if (!call.isEstablished) call.giveUp()
    }
    this.#unlessDisposed(() => this.events.onTransportDisconnected(error))
  }

  async #sendRegistration(): Promise<void> {
    this.#registerer ??= this.#createRegisterer()
    const registerer = this.#registerer
    const wasRegistered = registerer.state === RegistererState.Registered
    await registerer.register({
      requestDelegate: {
        onAccept: () => {
          // After a reconnect, the library doesn't report the state, because it is the same as before.
          if (wasRegistered) this.#handleRegistrationChange(registerer, RegistererState.Registered)
        },
        onReject: ({ message: { statusCode = 0, reasonPhrase } }) => {
          // A request of a former connection fails half a minute later, when its registerer has been replaced.
          if (this.#isDisposed || registerer !== this.#registerer) return
          const ErrorType = AUTHENTICATION_ERRORS.includes(statusCode) ? SipAuthenticationError : Error
          this.events.onRegistrationRejected(new ErrorType(reasonPhrase))
        },
      },
    })
  }

  #handleRegistrationFailure(error: unknown): void {
    telemetry.track(AnalyticsNamespace.SIP_CLIENT, SipClientAnalyticsEvent.RegFailure, {
      registration_id: this.#registrationId,
    })
    this.options.logger.warn('Registration failed', { error })
  }

  #createRegisterer(): Registerer {
    const registerer = new Registerer(this.#userAgent, {
      refreshFrequency: REFRESH_AT_PERCENT,
      logConfiguration: false,
    })
    registerer.stateChange.addListener(state => this.#handleRegistrationChange(registerer, state))
    return registerer
  }

  #handleRegistrationChange(registerer: Registerer, state: RegistererState): void {
    if (this.#isDisposed || registerer !== this.#registerer) return
    if (state === RegistererState.Registered) {
      telemetry.track(AnalyticsNamespace.SIP_CLIENT, SipClientAnalyticsEvent.SipRegistered, {
        registration_id: this.#registrationId,
      })
    }
    this.events.onRegistrationChange(`${state}`)
  }

  #handleInvitation(invitation: Invitation): void {
    const { request } = invitation
    if (!this.isConnected()) {
      // This client is about to be replaced, which would end the call. After this response, the PBX rings elsewhere.
      const callUuid = invitation.id.slice(0, UUID_LENGTH)
      this.options.logger.warn('UserAgent not connected, rejecting call', { callUuid })
      invitation.reject({ statusCode: 503 }).catch(error => {
        this.options.logger.warn('Failed to reject call due to connection issue', { callUuid, error })
      })
      return
    }
    const call = this.#addCall(invitation.id.slice(0, UUID_LENGTH), invitation)
    const expectsAutoAnswer = ['Alert-Info', 'Call-Info'].some(header =>
      request.getHeader(header)?.includes('answer-after=0'),
    )
    this.events.onInvite({
      call,
      isClickToCall:
        request.getHeader('X-Click-To-Call')?.toLowerCase() === 'true' ||
        isClickToCallId(call.remoteParty.name ?? ''),
      isPageOrIntercom: expectsAutoAnswer,
      queueId: request.getHeader('Queue-Id'),
    })
  }

  #addCall(callUuid: string, session: Invitation | Inviter): SipCall {
    const call = new SipCall(callUuid, session, {
      logger: this.options.logger,
      openMicrophone: this.options.microphone.open,
      onStateChange: (_call, state) => this.#handleCallStateChange(call, state),
      onProgress: () => this.#unlessDisposed(() => this.events.onCallProgress(call)),
      checkConnection: () => this.checkConnection(),
    })
    this.#calls.set(callUuid, call)
    return call
  }

  #handleCallStateChange(call: SipCall, state: SipSessionState): void {
    // The PBX may send a new invitation with the same id before the first one has ended.
    if (this.#calls.get(call.callUuid) !== call) return
    if (call.hasEnded) {
      const now = Date.now()
      for (const [callUuid, endedAt] of this.#endedAt) {
        if (now - endedAt >= RECENTLY_ENDED_MS) this.#endedAt.delete(callUuid)
      }
      this.#endedAt.set(call.callUuid, now)
      this.#calls.delete(call.callUuid)
    }
    this.events.onCallStateChange(call, state)
  }

  #toUri(target: string): URI {
    const isDialable = target !== '' && !target.includes('#')
    const uri = isDialable && UserAgent.makeURI(`sip:${target}@${this.options.connectionInfo.domain}`)
    if (!uri) throw new Error(`Unresolved dial target: ${maskDigitRuns(target)}`)
    return uri
  }

  #unlessDisposed(callback: () => void): void {
    if (!this.#isDisposed) callback()
  }
}

function createUserAgentOptions({
  connectionInfo,
  userAgentString,
  microphone,
  logger,
}: SipClientOptions): UserAgentOptions {
  const { username, domain, password } = connectionInfo
  const uri = UserAgent.makeURI(`sip:${username}@${domain}`)
  if (!uri) throw new Error('Failed to create URI during registration.')
  return {
    uri,
    authorizationUsername: username,
    authorizationPassword: password,
    userAgentString,
    viaHost: VIA_HOST,
    transportOptions: {
      server: `wss://${selectRegistrationServer(connectionInfo)}:${PBX_PORT}`,
      connectionTimeout: CONNECTION_TIMEOUT_S,
      // `SipHeartbeat` sends the pings and checks the responses.
      keepAliveInterval: 0,
      traceSip: !isProduction,
    },
    noAnswerTimeout: NO_ANSWER_TIMEOUT_S,
    sendInitialProvisionalResponse: false,
    // `dispose` ends the calls itself, faster and all at once.
    gracefulShutdown: false,
    sessionDescriptionHandlerFactory: session =>
      new CallMedia(session, async () => {
        await microphone.open()
        return new MediaStream([microphone.copy()])
      }),
    logBuiltinEnabled: false,
    logConfiguration: false,
    logConnector: (level, category, label, content) =>
      writeLog(logger, level, `${[category, label].filter(Boolean).join('.')} ${content}`),
  }
}

/** Writes the log of the SIP library, which contains all messages, whatever its log level. */
function writeLog(logger: Logger, level: LogLevel, line: string): void {
  if (level === 'warn' || level === 'error') logger.warn(maskDigitRuns(line))
  // Lines of the level `log` contain phone numbers and dialed digits, so they are only written to the console.
  else if (level === 'log' && !isProduction) logger.debug(line)
}
