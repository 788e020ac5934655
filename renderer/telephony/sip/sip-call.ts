// A call of the softphone, with its SIP session and its audio connection.
import { type Core, Invitation, type Inviter, type Session, SessionState, type URI } from 'sip.js'
import { SipClientAnalyticsEvent } from '@/core/analytics/sip-client-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import type { Logger } from '@/core/logging/logger'
import { AudioNegotiation } from './audio-negotiation'
import { sendBye, sendCancel } from './call-end-requests'
import { CallMedia } from './call-media'
import {
  isRequestPendingError,
  isUnknownCallError,
  sendInDialogRequest,
  TransferResultListener,
} from './call-requests'
import { CallSetupTrace } from './call-setup-trace'
import { unescapeDisplayName } from './display-name'
import { CallQualityMonitor } from './quality/call-quality-monitor'
import { unwantedSipRequestHandlers } from './remote-party-requests'
import { wait } from './timing'

export type SipSessionState = `${SessionState}`

interface SipCallOptions {
  logger: Logger
  /** Rejects if there is no microphone. */
  openMicrophone: () => Promise<unknown>
  onStateChange: (call: SipCall, state: SipSessionState) => void
  /** Called when the remote party rings, and when the audio is connected or interrupted. */
  onProgress: (call: SipCall) => void
  /** Checks whether the connection to the PBX still works. It may be lost without an event. */
  checkConnection: () => void
}

const DTMF_DURATION_MS = 250
const RENEWAL_RETRY_MS = 3_000
const RINGING = 180
const SESSION_PROGRESS = 183

export class SipCall {
  readonly direction: 'inbound' | 'outbound'
  readonly #setup: CallSetupTrace | undefined
  readonly #end: Promise<void>
  readonly #negotiation: AudioNegotiation
  #resolveEnd = () => {}
  #monitor: CallQualityMonitor | undefined
  #isAnswering = false
  #wasEstablished = false
  /** Whether the user has ended, canceled or rejected the call. */
  wasEndedHere = false
  #wasCanceledByCaller = false
  #isClosed = false
  #hasEarlyMedia = false

  constructor(
    readonly callUuid: string,
    private readonly session: Invitation | Inviter,
    private readonly options: SipCallOptions,
  ) {
    this.direction = session instanceof Invitation ? 'inbound' : 'outbound'
    if (this.direction === 'outbound') this.#setup = new CallSetupTrace()
    session.delegate = {
      ...unwantedSipRequestHandlers,
      onCancel: () => {
        this.#wasCanceledByCaller = true
      },
      onSessionDescriptionHandler: () => {
        this.#connection?.addEventListener('connectionstatechange', () => this.#handleConnectionChange())
      },
    }
    this.#end = new Promise(resolve => {
      this.#resolveEnd = resolve
    })
    this.#negotiation = new AudioNegotiation(session, this.#end)
    let previous = session.state
    session.stateChange.addListener(state => {
      if (!this.#isClosed) this.#handleStateChange(state, previous)
      previous = state
    })
  }

  get isEstablished(): boolean {
    return this.#hasState(SessionState.Established)
  }

  get hasEnded(): boolean {
    return this.#hasState(SessionState.Terminated)
  }

  /** Whether the audio is not connected yet, or its connection is lost. */
  get isAwaitingMedia(): boolean {
    return this.#media?.isConnecting ?? false
  }

  /** Whether the remote party sends audio before it answers, such as an announcement or a busy tone. */
  get hasEarlyMedia(): boolean {
    return this.#hasEarlyMedia && !this.isAwaitingMedia && !this.isEstablished
  }

  get remoteParty(): { name: string | null; number: string | null } {
    const { displayName, uri } = this.session.remoteIdentity
    return { name: displayName ? unescapeDisplayName(displayName) : null, number: uri.user || null }
  }

  // --- ringing ---

  /** Reports to the caller that the phone is ringing. */
  async ring(): Promise<void> {
    if (!(this.session instanceof Invitation) || !this.#hasState(SessionState.Initial)) return
    try {
      await this.session.progress()
      this.#track(SipClientAnalyticsEvent.InvReceived)
    } catch (error) {
      this.#warn('progressCall caught an error', error)
    }
  }

  /** Opens the microphone before the call is answered. Rejects if there is none. */
  async openMicrophone(): Promise<void> {
    try {
      await this.options.openMicrophone()
    } catch (error) {
      this.#trackByUuid(SipClientAnalyticsEvent.AnswerFailure)
      throw error
    }
  }

  /**
   * Answers the call. Resolves to false if it was answered or ended by other means. Without a microphone, it rejects
   * and the call continues to ring.
   */
  async answer(): Promise<boolean> {
    const { session } = this
    if (!(session instanceof Invitation) || !this.#hasState(SessionState.Initial) || this.#isAnswering)
      return false
    this.#isAnswering = true
    try {
      await this.options.openMicrophone()
      if (!this.#hasState(SessionState.Initial)) return false
      await session.accept()
      return this.isEstablished
    } catch (error) {
      if (this.wasEndedHere) return false
      this.#trackByUuid(SipClientAnalyticsEvent.AnswerFailure)
      throw error
    } finally {
      this.#isAnswering = false
    }
  }

  async reject(reason?: 'busy'): Promise<void> {
    if (!(this.session instanceof Invitation) || !this.#isUnanswered()) return
    this.wasEndedHere = true
    try {
      await this.session.reject(reason === 'busy' ? { statusCode: 486 } : {})
    } catch (error) {
      this.#warn('rejectCall caught an error', error)
      const { SessRejectBusyFailure, RejectFailure } = SipClientAnalyticsEvent
      this.#trackByUuid(reason === 'busy' ? SessRejectBusyFailure : RejectFailure)
    }
  }

  /**
   * Handles a provisional response to an outbound call: the remote party is ringing, or sends audio before it answers.
   */
  async handleProgress({ statusCode, body }: Core.IncomingResponseMessage): Promise<void> {
    this.#setup?.ring()
    if (statusCode === RINGING) this.#hasEarlyMedia = false
    this.options.onProgress(this)
    if (statusCode !== SESSION_PROGRESS || !body) return
    // The remote party must not hear the user before it answers.
    if (this.sentTrack) this.sentTrack.enabled = false
    try {
      await this.#media?.setEarlyDescription(body)
      this.#hasEarlyMedia = true
      this.options.onProgress(this)
    } catch (error) {
      this.#warn('The sound before the answer cannot be played', error)
    }
  }

  // --- talking ---

  /** Holds or resumes the call. Resolves once the remote party has accepted it. */
  async hold(isOnHold: boolean): Promise<void> {
    this.options.checkConnection()
    try {
      await this.#negotiation.negotiate(isOnHold)
    } catch (error) {
      // A failure is not tracked if the call has ended in the meantime.
      if (!isRequestPendingError(error) && this.isEstablished) {
        this.#trackByUuid(SipClientAnalyticsEvent.HoldFailure)
      }
      throw error
    }
  }

  /**
   * Renews the call after a change of the connection, and again if the PBX rejects this while the audio is lost. Ends the
   * call if the PBX no longer knows it.
   */
  async renew(): Promise<void> {
    // A change of the network that interrupts the audio may also break the connection to the PBX.
    this.options.checkConnection()
    try {
      await this.#negotiation.negotiate()
    } catch (error) {
      this.#warn('The call could not be renewed', error)
      if (isUnknownCallError(error)) return this.end()
      await wait(RENEWAL_RETRY_MS)
      if (this.isEstablished && this.#media?.isConnectionLost) void this.renew()
    }
  }

  /**
   * Transfers the call. Resolves once the PBX has accepted it. The PBX then ends the call here, or `onLateFailure` is
   * called and the call continues.
   */
  async transfer(target: URI, onLateFailure: () => void): Promise<void> {
    this.#trackByUuid(SipClientAnalyticsEvent.TransferRequest)
    await this.#refer(target, SipClientAnalyticsEvent.TransferFailure, onLateFailure)
  }

  /** Connects the remote parties of both calls with each other. Otherwise like `transfer`. */
  async joinTo(targetCall: SipCall, onLateFailure: () => void): Promise<void> {
    await this.#refer(targetCall.session, SipClientAnalyticsEvent.AttendedTransferFailure, onLateFailure)
  }

  async sendDtmf(digit: string): Promise<void> {
    const body = {
      contentDisposition: 'render',
      contentType: 'application/dtmf-relay',
      content: `Signal=${digit}\r\nDuration=${DTMF_DURATION_MS}`,
    }
    // The digit is not logged, because users type card numbers and PINs.
    this.options.logger.info('sendDtmf', { callUuid: this.callUuid })
    try {
      await this.#sendRequest(requestDelegate =>
        this.session.info({ requestDelegate, requestOptions: { body } }),
      )
    } catch (error) {
      this.#trackByUuid(SipClientAnalyticsEvent.DtmfFailure)
      throw error
    }
  }

  // --- sound ---

  /** The audio of the remote party; empty until there is a connection. */
  get receivedTracks(): MediaStreamTrack[] {
    return this.#connection?.getReceivers().map(receiver => receiver.track) ?? []
  }

  /** The audio that the remote party hears. */
  get sentTrack(): MediaStreamTrack | null {
    return this.#connection?.getSenders()[0]?.track ?? null
  }

  async send(track: MediaStreamTrack): Promise<void> {
    await this.#connection?.getSenders()[0]?.replaceTrack(track)
  }

  // --- the end ---

  /**
   * Ends, cancels or rejects the call, depending on its state. The audio stops immediately, even if the PBX can't be
   * reached.
   */
  end(): void {
    this.wasEndedHere = true
    this.giveUp()
  }

  /** Ends a lost call. Unlike `end`, this doesn't count as ended by the user. */
  giveUp(): void {
    void this.#sendEnd()
    this.session.sessionDescriptionHandler?.close()
  }

  /** Ends the call without reporting further events. */
  close(): void {
    this.#isClosed = true
    this.#setup?.end('canceled')
    this.#release()
    this.end()
  }

  async #sendEnd(): Promise<void> {
    const { session } = this
    const { SessByeFailure, SessRejectFailure, SessCancelFailure } = SipClientAnalyticsEvent
    let failure: SipClientAnalyticsEvent = SessByeFailure
    try {
      if (this.isEstablished) await sendBye(session)
      else if (!this.#isUnanswered()) return
      else if (session instanceof Invitation) {
        failure = SessRejectFailure
        await session.reject()
      } else {
        failure = SessCancelFailure
        await sendCancel(session)
      }
    } catch (error) {
      this.#warn('endCall caught an error', error)
      telemetry.track(AnalyticsNamespace.SIP_CLIENT, failure)
    }
  }

  #handleStateChange(state: SessionState, previous: SessionState): void {
    const { callUuid } = this
    this.options.logger.debug(`SessionStateChange ${this.direction}: ${previous} -> ${state}`, { callUuid })
    if (state === SessionState.Established) {
      this.#wasEstablished = true
      this.#setup?.end('connected')
      this.#track(SipClientAnalyticsEvent.CallConnected, { connected: true })
      const connection = this.#connection
      if (connection) {
        this.#monitor = new CallQualityMonitor(
          { callUuid, direction: this.direction },
          connection,
          this.options.logger,
        )
      }
    } else if (state === SessionState.Terminated) {
      const isGivenUp = this.wasEndedHere || previous === SessionState.Terminating
      this.#setup?.end(isGivenUp ? 'canceled' : 'failed')
      const wasAnswering = previous === SessionState.Establishing && !this.#wasCanceledByCaller
      if (this.#wasEstablished) this.#track(SipClientAnalyticsEvent.CallEnded, { connected: true })
      else if (this.direction === 'outbound' || wasAnswering) {
        this.#track(SipClientAnalyticsEvent.CallFailed, { connected: false, canceled: isGivenUp })
      }
      this.#release()
    }
    this.options.onStateChange(this, `${state}`)
  }

  #handleConnectionChange(): void {
    if (this.isEstablished || this.#hasEarlyMedia) this.options.onProgress(this)
    if (this.isEstablished && this.#media?.isConnectionLost) void this.renew()
  }

  #release(): void {
    this.#monitor?.stop()
    this.#resolveEnd()
  }

  async #refer(
    target: URI | Session,
    failure: SipClientAnalyticsEvent,
    onLateFailure: () => void,
  ): Promise<void> {
    const report = new TransferResultListener()
    const { onNotify } = report
    this.options.checkConnection()
    try {
      await this.#sendRequest(requestDelegate => this.session.refer(target, { requestDelegate, onNotify }))
      await report.waitForOutcome(this.#end, () => {
        this.#trackByUuid(failure)
        onLateFailure()
      })
    } catch (error) {
      this.#trackByUuid(failure)
      throw error
    }
  }

  #sendRequest(send: Parameters<typeof sendInDialogRequest>[1]): Promise<void> {
    return sendInDialogRequest(this.#end, send)
  }

  get #media(): CallMedia | undefined {
    const handler = this.session.sessionDescriptionHandler
    return handler instanceof CallMedia ? handler : undefined
  }

  get #connection(): RTCPeerConnection | undefined {
    return this.#media?.peerConnection
  }

  /**
   * Compares the current state. Unlike a direct comparison, TypeScript doesn't assume the same result after an `await`.
   */
  #hasState(state: SessionState): boolean {
    return this.session.state === state
  }

  #isUnanswered(): boolean {
    return this.#hasState(SessionState.Initial) || this.#hasState(SessionState.Establishing)
  }

  #track(event: SipClientAnalyticsEvent, fields: Record<string, boolean> = {}): void {
    const { direction, callUuid } = this
    telemetry.track(AnalyticsNamespace.SIP_CLIENT, event, {
      direction,
      callUuid,
      transport: 'softphone',
      ...fields,
    })
  }

  #trackByUuid(event: SipClientAnalyticsEvent): void {
    telemetry.track(AnalyticsNamespace.SIP_CLIENT, event, { call_uuid: this.callUuid })
  }

  #warn(message: string, error: unknown): void {
    this.options.logger.warn(message, { callUuid: this.callUuid, error })
  }
}
