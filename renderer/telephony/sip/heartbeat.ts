// A connection can die without a word: the network changes, the machine sleeps. Asking is the only way to know.
const INTERVAL_MS = 15_000
const PATIENCE_MS = 10_000
/** The sound passes elsewhere, and a call is not to be moved for a line that only stands still for a while. */
const PATIENCE_IN_CALL_MS = 50_000
const PING = '\r\n\r\n'
const IS_PONG = /^(?:\r\n)+$/
const IS_OPTIONS_RESPONSE = /^SIP\/2\.0 .*?\r\ncseq\s*:\s*\d+\s+OPTIONS/is

interface Connection {
  ws: Pick<WebSocket, 'addEventListener'> | undefined
  send: (message: string) => Promise<void>
  sendOptions: () => void
}

export class Heartbeat {
  readonly #listening = new AbortController()
  readonly #interval = setInterval(() => this.ask(), INTERVAL_MS)
  #timer: ReturnType<typeof setTimeout> | undefined
  /** Only a server that has responded once can be missed. */
  #isAnswering = false
  #hasPinged = false
  /** Some servers ignore pings. They respond to an OPTIONS request, if only with an error. */
  #hasPong = false

  constructor(
    private readonly connection: Connection,
    private readonly isInCall: () => boolean,
    private readonly onSilence: () => void,
  ) {
    const { signal } = this.#listening
    connection.ws?.addEventListener('message', ({ data }) => this.#hear(data), { signal })
  }

  /** Now rather than at the next beat. */
  ask(): void {
    if (this.#timer) return
    this.#wait(PATIENCE_MS)
    if (this.#hasPinged && !this.#hasPong) this.connection.sendOptions()
    else {
      this.#hasPinged = true
      this.connection.send(PING).catch(() => this.onSilence())
    }
  }

  stop(): void {
    this.#listening.abort()
    clearInterval(this.#interval)
    clearTimeout(this.#timer)
  }

  #wait(silentMs: number): void {
    this.#timer = setTimeout(() => {
      this.#timer = undefined
      if (this.isInCall() && silentMs < PATIENCE_IN_CALL_MS) this.#wait(silentMs + PATIENCE_MS)
      else if (this.#isAnswering) this.onSilence()
    }, PATIENCE_MS)
  }

  #hear(data: unknown): void {
    const text = data instanceof ArrayBuffer ? new TextDecoder().decode(data) : String(data)
    if (IS_PONG.test(text)) this.#hasPong = true
    this.#isAnswering ||= this.#hasPong || IS_OPTIONS_RESPONSE.test(text)
    clearTimeout(this.#timer)
    this.#timer = undefined
  }
}
