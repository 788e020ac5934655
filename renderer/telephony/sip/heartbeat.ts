// Checks whether the connection to the PBX still works. After a change of the network or after sleep, it may be lost
// without an event, so this sends pings.
const INTERVAL_MS = 15_000
const TIMEOUT_MS = 10_000
/** The audio of a call uses another connection, so a short interruption of this one must not affect the call. */
const TIMEOUT_IN_CALL_MS = 50_000
/** A longer time between two pings means that the computer was asleep. Browsers slow down the timers of hidden pages. */
const MIN_SLEEP_MS = 120_000
const PING = '\r\n\r\n'
const IS_PONG = /^(?:\r\n)+$/
const IS_OPTIONS_RESPONSE = /^SIP\/2\.0 .*?\r\ncseq\s*:\s*\d+\s+OPTIONS/is

interface Connection {
  ws: Pick<WebSocket, 'addEventListener'> | undefined
  send: (message: string) => Promise<void>
  sendOptions: () => void
  register: () => void
}

export class SipHeartbeat {
  readonly #listening = new AbortController()
  readonly #interval = setInterval(() => this.sendPing(), INTERVAL_MS)
  #timer: ReturnType<typeof setTimeout> | undefined
  #lastPingAt = Date.now()
  /** Whether the server must respond to the last ping within `TIMEOUT_MS`, even during a call. */
  #isUrgent = false
  /** Whether the server has ever responded. If not, missing responses mean nothing. */
  #hasResponded = false
  #hasPinged = false
  /** Whether the server responds to pings. Some ignore them but respond to OPTIONS requests, if only with an error. */
  #hasPong = false

  constructor(
    private readonly connection: Connection,
    private readonly isInCall: () => boolean,
    private readonly onSilence: () => void,
  ) {
    const { signal } = this.#listening
    connection.ws?.addEventListener('message', ({ data }) => this.#handleMessage(data), { signal })
    // A computer that wakes up may change the network again a few seconds later. The loss is only noticed if the server
    // has responded before.
    this.sendPing(true)
  }

  /** Sends a ping immediately. If the user is waiting, the PBX must respond within `TIMEOUT_MS`, even during a call. */
  sendPing(isUserWaiting = false): void {
    const now = Date.now()
    const wasAsleep = now - this.#lastPingAt > MIN_SLEEP_MS
    // A call has ended by the time that the computer wakes up, so there is no reason to wait longer for its sake.
    const isUrgent = isUserWaiting || wasAsleep
    // A user who dials again and again must not postpone the result.
    if (this.#timer && (this.#isUrgent || !isUrgent)) return
    this.#isUrgent = isUrgent
    this.#lastPingAt = now
    clearTimeout(this.#timer)
    this.#startTimeout(isUrgent ? TIMEOUT_MS : TIMEOUT_IN_CALL_MS)
    if (this.#hasPinged && !this.#hasPong) this.connection.sendOptions()
    else {
      this.#hasPinged = true
      this.connection.send(PING).catch(() => this.onSilence())
    }
    // The registration may have expired, because the timer that renews it stops during sleep on macOS and Linux.
    if (wasAsleep) this.connection.register()
  }

  stop(): void {
    this.#listening.abort()
    clearInterval(this.#interval)
    clearTimeout(this.#timer)
  }

  /** Reports a missing response after the usual time, or during a call after `timeoutInCallMs`. */
  #startTimeout(timeoutInCallMs: number, silentMs = TIMEOUT_MS): void {
    this.#timer = setTimeout(() => {
      this.#timer = undefined
      if (this.isInCall() && silentMs < timeoutInCallMs)
        this.#startTimeout(timeoutInCallMs, silentMs + TIMEOUT_MS)
      else if (this.#hasResponded) this.onSilence()
    }, TIMEOUT_MS)
  }

  #handleMessage(data: unknown): void {
    const text = data instanceof ArrayBuffer ? new TextDecoder().decode(data) : String(data)
    if (IS_PONG.test(text)) this.#hasPong = true
    this.#hasResponded ||= this.#hasPong || IS_OPTIONS_RESPONSE.test(text)
    clearTimeout(this.#timer)
    this.#timer = undefined
  }
}
