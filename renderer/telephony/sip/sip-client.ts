// The softphone's end of the line: one user agent that registers an extension at its PBX and carries its calls.
// It decides nothing about them. A connection that is lost stays lost until its owner asks for another, or makes a
// new client.
import {
  type Core,
  type Invitation,
  Inviter,
  type LogLevel,
  Registerer,
  RegistererState,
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
import { BUILD_ENVIRONMENT } from '@/core/platform/environment'
import { PBX_PORT } from '@/core/platform/page-policy'
import type { SipConnectionInfo } from '@/core/service/extensions'
import { CallMedia } from './call-media'
import { chooseRegistrationServer } from './credentials'
import { escapeDisplayName } from './display-name'
import { Heartbeat } from './heartbeat'
import { giveUpLostChanges } from './lost-changes'
import type { PresenceState } from './presence'
import { PresenceWatch } from './presence-watch'
import { SignInRefusedError } from './sign-in-refused'
import { SipCall, type SipSessionState } from './sip-call'
import { wait } from './timing'
import { refuseUnreadableInvites } from './unreadable-invites'

/** An incoming call that nobody has decided about yet. */
export interface IncomingInvite {
  call: SipCall
  isClickToCall: boolean
  /** The caller expects to be heard at once. */
  isPageOrIntercom: boolean
  queueId: string | undefined
}

/** Nothing of this is called once the client has been disposed of. */
export interface SipClientEvents {
  onTransportConnected: () => void
  /** The connection was lost or never came about. */
  onTransportDisconnected: (error: Error) => void
  onRegistrationChange: (state: `${RegistererState}`) => void
  onRegistrationRejected: (error: Error) => void
  onInvite: (invite: IncomingInvite) => void
  onCallStateChange: (call: SipCall, state: SipSessionState) => void
  onCallProgress: (call: SipCall) => void
  onPresenceChange: (target: string, presence: PresenceState) => void
}

/** What the calls send. */
export interface CallMicrophone {
  /** Fails when there is nothing to talk into. */
  open: () => Promise<void>
  /** One for each call. */
  copy: () => MediaStreamTrack
}

interface SipClientOptions {
  connectionInfo: SipConnectionInfo
  /** Name and version, for the PBX. */
  userAgentString: string
  microphone: CallMicrophone
  logger: Logger
}

interface OutgoingCall {
  callUuid: string
  target: string
  name: string | null
  /** The number that the other side sees. */
  callerId: string | undefined
}

const CONNECTION_TIMEOUT_S = 30
/** Whether an incoming call has rung too long is for the PBX to say. */
const NO_ANSWER_TIMEOUT_S = 60_000
/** A refresh must be through before the old registration ends, also where timers run late. */
const REFRESH_AT_PERCENT = 80
const REFUSED_SIGN_IN = [401, 403, 407]
const GOODBYE_MS = 2_000
const RECENTLY_ENDED_MS = 60_000
/** The PBX gives a call the same identity on all ways: the Call-ID begins with it. */
const UUID_LENGTH = 36

const isProduction = BUILD_ENVIRONMENT === 'production'

export class SipClient {
  readonly #userAgent: UserAgent
  readonly #calls = new Map<string, SipCall>()
  readonly #endedAt = new Map<string, number>()
  readonly #presences: PresenceWatch
  #registerer: Registerer | undefined
  /** For the analytics: what belongs together. */
  readonly #registrationId = crypto.randomUUID()
  #heartbeat: Heartbeat | undefined
  #attempt = 0
  #isLost = false
  #isDisposed = false

  constructor(
    private readonly options: SipClientOptions,
    private readonly events: SipClientEvents,
  ) {
    const { logger } = options
    this.#userAgent = new UserAgent({
      ...describeUserAgent(options),
      delegate: {
        onConnect: () => this.#whileInUse(() => this.#connected()),
        onDisconnect: error => this.#lose(error ?? new Error('The connection was closed.')),
        onInvite: invitation => this.#whileInUse(() => this.#invited(invitation)),
      },
    })
    refuseUnreadableInvites(this.#userAgent)
    this.#presences = new PresenceWatch(
      this.#userAgent,
      target => this.#resolve(target),
      logger,
      (target, presence) => this.#whileInUse(() => events.onPresenceChange(target, presence)),
    )
    void this.#waitForConnection(this.#userAgent.start())
  }

  isConnected(): boolean {
    return !this.#isDisposed && !this.#isLost && this.#userAgent.isConnected()
  }

  /** Somebody is on the line, whatever has become of the connection. */
  get isTalking(): boolean {
    return [...this.#calls.values()].some(call => call.isEstablished)
  }

  /** Takes up a lost connection again. Conversations go on as long as the PBX knows them. */
  reconnect(): void {
    // Neither one that has died unseen nor an attempt over a network that is gone may hold up the next.
    this.#userAgent.transport.disconnect().catch(() => {})
    this.#isLost = false
    void this.#waitForConnection(this.#userAgent.reconnect())
  }

  /** Registers once more over the connection that stands. */
  register(): void {
    this.#registerer ??= this.#createRegisterer()
    const requestDelegate = {
      onReject: ({ message: { statusCode = 0, reasonPhrase } }: Core.IncomingResponse) => {
        const ErrorType = REFUSED_SIGN_IN.includes(statusCode) ? SignInRefusedError : Error
        this.#whileInUse(() => this.events.onRegistrationRejected(new ErrorType(reasonPhrase)))
      },
    }
    this.#registerer.register({ requestDelegate }).catch(error => {
      telemetry.track(AnalyticsNamespace.SIP_CLIENT, SipClientAnalyticsEvent.RegFailure, {
        registration_id: this.#registrationId,
      })
      this.options.logger.warn('Registration failed', { error })
    })
  }

  /** Finds out soon whether the connection is still alive. */
  checkConnection(): void {
    this.#heartbeat?.ask()
  }

  getCall(callUuid: string): SipCall | undefined {
    return this.#calls.get(callUuid)
  }

  /** Within the last minute. */
  hadCall(callUuid: string): boolean {
    return Date.now() - (this.#endedAt.get(callUuid) ?? Number.NEGATIVE_INFINITY) < RECENTLY_ENDED_MS
  }

  /** Resolves once the call is on its way. */
  async startCall({ callUuid, target, name, callerId }: OutgoingCall): Promise<void> {
    // The PBX names the call after its Call-ID, as it does with the calls that come in.
    const params = { callId: callUuid, toDisplayName: escapeDisplayName(name ?? '') }
    const inviter = new Inviter(this.#userAgent, this.#resolve(target), {
      params,
      ...(callerId && { extraHeaders: [`X-CALLER-ID: ${callerId.replace(/\s/g, '')}`] }),
    })
    const call = this.#keep(callUuid, inviter)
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
          onProgress: ({ message }) =>
            void call.handleProgress(message, () => this.#whileInUse(() => this.events.onCallProgress(call))),
        },
      })
    } catch (error) {
      telemetry.track(AnalyticsNamespace.SIP_CLIENT, SipClientAnalyticsEvent.StartCallFailure, {
        call_uuid: callUuid,
      })
      // Whoever hangs up while the microphone is being asked for has what he wants.
      if (!call.wasEndedHere) throw error
      logger.info('Error ignored - call was canceled', { callUuid, error })
    }
  }

  /** Hands a call on to another number. */
  async transferCall(call: SipCall, target: string): Promise<void> {
    await call.transfer(this.#resolve(target))
  }

  /** `target`: a parking lot with its prefix, or the uuid of an extension. */
  followPresence(target: string): void {
    if (this.isConnected()) this.#presences.follow(target)
  }

  /** Ends all calls and takes its leave. */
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
        await Promise.race([this.#registerer?.dispose(), wait(GOODBYE_MS)])
      }
      await this.#userAgent.stop()
    } catch (error) {
      telemetry.track(AnalyticsNamespace.SIP_CLIENT, SipClientAnalyticsEvent.UnregFailure)
      this.options.logger.error('Failed to dispose SipClient', error)
    }
  }

  #connected(): void {
    const { transport } = this.#userAgent
    if (transport instanceof Web.Transport) {
      this.#heartbeat = new Heartbeat(
        {
          ws: transport.ws,
          send: message => transport.send(message),
          sendOptions: () => this.#sendOptions(),
        },
        () => this.isTalking,
        () => this.#lose(new Error('The PBX does not answer.')),
      )
    }
    // What it has sent over the last connection would keep it waiting.
    void this.#registerer?.dispose()
    this.#registerer = undefined
    this.events.onTransportConnected()
    this.register()
    giveUpLostChanges(this.#userAgent)
    for (const call of this.#calls.values()) {
      // The answers to what rang went to the last connection.
      if (call.isEstablished) void call.renew()
      else call.giveUp()
    }
  }

  #sendOptions(): void {
    const { userAgentCore: core, configuration } = this.#userAgent
    const pbx = UserAgent.makeURI(`sip:${this.options.connectionInfo.domain}`)
    if (pbx) core.request(core.makeOutgoingRequestMessage('OPTIONS', pbx, configuration.uri, pbx, {}))
  }

  async #waitForConnection(connection: Promise<void>): Promise<void> {
    const attempt = ++this.#attempt
    try {
      await connection
    } catch (error) {
      if (this.#isDisposed || attempt !== this.#attempt) return
      telemetry.track(AnalyticsNamespace.SIP_CLIENT, SipClientAnalyticsEvent.WssConnFailure)
      this.options.logger.warn('Failed to start UserAgent', { error })
      this.#lose(error instanceof Error ? error : new Error(String(error)))
    }
  }

  #lose(error: Error): void {
    if (this.#isLost) return
    this.#isLost = true
    this.#heartbeat?.stop()
    this.#whileInUse(() => this.events.onTransportDisconnected(error))
  }

  #createRegisterer(): Registerer {
    const registerer = new Registerer(this.#userAgent, {
      refreshFrequency: REFRESH_AT_PERCENT,
      logConfiguration: false,
    })
    registerer.stateChange.addListener(state =>
      this.#whileInUse(() => {
        if (registerer !== this.#registerer) return
        if (state === RegistererState.Registered) {
          telemetry.track(AnalyticsNamespace.SIP_CLIENT, SipClientAnalyticsEvent.SipRegistered, {
            registration_id: this.#registrationId,
          })
        }
        this.events.onRegistrationChange(`${state}`)
      }),
    )
    return registerer
  }

  #invited(invitation: Invitation): void {
    const { request } = invitation
    if (!this.isConnected()) {
      // Given up already: the PBX had better ring elsewhere than here, where the call would end with the client.
      const callUuid = invitation.id.slice(0, UUID_LENGTH)
      this.options.logger.warn('UserAgent not connected, rejecting call', { callUuid })
      invitation.reject({ statusCode: 503 }).catch(error => {
        this.options.logger.warn('Failed to reject call due to connection issue', { callUuid, error })
      })
      return
    }
    const call = this.#keep(invitation.id.slice(0, UUID_LENGTH), invitation)
    const asksForAnswer = ['Alert-Info', 'Call-Info'].some(header =>
      request.getHeader(header)?.includes('answer-after=0'),
    )
    this.events.onInvite({
      call,
      isClickToCall:
        request.getHeader('X-Click-To-Call')?.toLowerCase() === 'true' ||
        isClickToCallId(call.remoteParty.name ?? ''),
      isPageOrIntercom: asksForAnswer,
      queueId: request.getHeader('Queue-Id'),
    })
  }

  #keep(callUuid: string, session: Invitation | Inviter): SipCall {
    const call = new SipCall(callUuid, session, {
      logger: this.options.logger,
      openMicrophone: this.options.microphone.open,
      onStateChange: (_call, state) => this.#followCall(call, state),
    })
    this.#calls.set(callUuid, call)
    return call
  }

  #followCall(call: SipCall, state: SipSessionState): void {
    // The PBX may ring once more under the same name before the first ringing has ended.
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

  #resolve(target: string): URI {
    const isDialable = target !== '' && !target.includes('#')
    const uri = isDialable && UserAgent.makeURI(`sip:${target}@${this.options.connectionInfo.domain}`)
    if (!uri) throw new Error(`Unresolved dial target: ${target}`)
    return uri
  }

  #whileInUse(tell: () => void): void {
    if (!this.#isDisposed) tell()
  }
}

function describeUserAgent({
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
    transportOptions: {
      server: `wss://${chooseRegistrationServer(connectionInfo)}:${PBX_PORT}`,
      connectionTimeout: CONNECTION_TIMEOUT_S,
      // The heartbeat does it, and listens for the answer.
      keepAliveInterval: 0,
      traceSip: !isProduction,
    },
    noAnswerTimeout: NO_ANSWER_TIMEOUT_S,
    sendInitialProvisionalResponse: false,
    // The client says its own goodbyes, faster and not one by one.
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

/** All that is said on the line passes here, whatever level the library is set to. */
function writeLog(logger: Logger, level: LogLevel, line: string): void {
  if (level === 'warn' || level === 'error') logger.warn(maskDigitRuns(line))
  // With numbers and dialled digits: none of it leaves the console.
  else if (level === 'log' && !isProduction) logger.debug(line)
}
