// A connection can die without a word: the network changes, the machine sleeps. Asking is the only way to know.
const INTERVAL_MS = 15_000
const PATIENCE_MS = 10_000
const PING = '\r\n\r\n'
const IS_PONG = /^(?:\r\n)+$/

interface Connection {
  ws: Pick<WebSocket, 'addEventListener'> | undefined
  send: (message: string) => Promise<void>
}

export class Heartbeat {
  readonly #listening = new AbortController()
  readonly #interval = setInterval(() => this.ask(), INTERVAL_MS)
  #timer: ReturnType<typeof setTimeout> | undefined
  /** Only a server that has answered once can be missed. */
  #isAnswering = false

  constructor(
    private readonly connection: Connection,
    private readonly onSilence: () => void,
  ) {
    const { signal } = this.#listening
    connection.ws?.addEventListener('message', ({ data }) => this.#hear(data), { signal })
  }

  /** Now rather than at the next beat. */
  ask(): void {
    if (this.#timer) return
    this.#timer = setTimeout(() => {
      this.#timer = undefined
      if (this.#isAnswering) this.onSilence()
    }, PATIENCE_MS)
    this.connection.send(PING).catch(() => this.onSilence())
  }

  stop(): void {
    this.#listening.abort()
    clearInterval(this.#interval)
    clearTimeout(this.#timer)
  }

  #hear(data: unknown): void {
    const text = data instanceof ArrayBuffer ? new TextDecoder().decode(data) : String(data)
    if (IS_PONG.test(text)) this.#isAnswering = true
    clearTimeout(this.#timer)
    this.#timer = undefined
  }
}
