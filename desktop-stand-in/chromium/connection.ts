// Connects to a Chromium process over a pipe. Chromium quits when the pipe closes, so it ends with this process, even
// after a crash.
import { type ChildProcess, spawn } from 'node:child_process'
import { EventEmitter, once } from 'node:events'
import { Duplex } from 'node:stream'
import { setTimeout as pause } from 'node:timers/promises'
// The package contains these types but doesn't export them.
import type { Protocol } from '../../node_modules/playwright-core/types/protocol'

type Command = keyof Protocol.CommandParameters
type Values<Name extends Command> = Protocol.CommandParameters[Name]
type CommandResult<Name extends Command> = Promise<Protocol.CommandReturnValues[Name]>
type EventName = keyof Protocol.Events
type Listener<Name extends EventName> = (values: Protocol.Events[Name]) => void
/** A parsed message of any type. `Session` assigns the types of the protocol to its values. */
type Message = ReturnType<typeof JSON.parse>

/** Logs an error, unless its cause is that the page was closed or has navigated. */
export function logUnexpectedError({ message }: Error): void {
  if (!/not found|no target|closed|detached|navigated|cannot find context/i.test(message)) {
    console.error(`Chromium: ${message}`)
  }
}

/** Sends commands to the browser or to one of its pages, and receives their events. */
export class Session {
  readonly #events = new EventEmitter()
  readonly #connection: Connection

  constructor(
    connection: Connection,
    readonly id?: string,
  ) {
    this.#connection = connection
  }

  send<Name extends Command>(command: Name, values?: Values<Name>): CommandResult<Name> {
    return this.#connection.request(command, values, this.id)
  }

  /** Sends a command without waiting for the result. */
  dispatch<Name extends Command>(command: Name, values?: Values<Name>): void {
    this.send(command, values).catch(logUnexpectedError)
  }

  on<Name extends EventName>(event: Name, listener: Listener<Name>): void {
    this.#events.on(event, listener)
  }

  handleEvent(event: string, values: unknown): void {
    this.#events.emit(event, values)
  }
}

export class Connection {
  readonly browser = new Session(this)
  readonly ended: Promise<unknown>
  readonly #pipe: Duplex
  readonly #sessions = new Map<string, Session>()
  readonly #pendingRequests = new Map<number, (message: Message) => void>()
  #hasEnded = false
  #lastRequest = 0
  #unread = ''

  constructor(chromium: ChildProcess) {
    const [, , , commands, messages] = chromium.stdio
    if (!(commands instanceof Duplex) || !(messages instanceof Duplex))
      throw new Error('Chromium has no pipes')
    this.#pipe = commands
    this.ended = once(chromium, 'exit').then(() => {
      this.#hasEnded = true
      for (const handleResult of this.#pendingRequests.values())
        handleResult({ error: { message: 'Chromium closed' } })
    })
    commands.on('error', () => undefined)
    messages.setEncoding('utf8').on('data', (text: string) => this.#read(text))
  }

  request<Name extends Command>(
    command: Name,
    values: Values<Name> | undefined,
    sessionId: string | undefined,
  ): CommandResult<Name> {
    if (this.#hasEnded) return Promise.reject(new Error('Chromium closed'))
    return new Promise((resolve, reject) => {
      const id = ++this.#lastRequest
      this.#pendingRequests.set(id, ({ result, error }) =>
        error ? reject(new Error(`${command}: ${error.message}`)) : resolve(result),
      )
      this.#pipe.write(`${JSON.stringify({ id, sessionId, method: command, params: values ?? {} })}\0`)
    })
  }

  session(id: string): Session {
    const session = this.#sessions.get(id) ?? new Session(this, id)
    this.#sessions.set(id, session)
    return session
  }

  #read(text: string): void {
    const messages = (this.#unread + text).split('\0')
    this.#unread = messages.pop() ?? ''
    for (const message of messages) this.#handleMessage(JSON.parse(message))
  }

  #handleMessage(message: Message): void {
    if (message.id) {
      this.#pendingRequests.get(message.id)?.(message)
      this.#pendingRequests.delete(message.id)
      return
    }
    if (message.method === 'Target.detachedFromTarget') this.#sessions.delete(message.params.sessionId)
    const session = message.sessionId ? this.session(message.sessionId) : this.browser
    session.handleEvent(message.method, message.params)
  }
}

/**
 * Starts Chromium and connects to it. Tries again for a while, because an earlier process may still be using the
 * profile.
 */
export async function startChromium(executable: string, switches: string[]): Promise<Connection> {
  for (let attempt = 0; attempt < 40; attempt += 1) {
    // The last entry gives Chromium the error output of this program. It writes nothing there, but a reader of the
    // output then sees its end only when Chromium has ended, too.
    const connection = new Connection(
      spawn(executable, switches, { stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe', 2] }),
    )
    const versionRequest = connection.browser.send('Browser.getVersion')
    if (await versionRequest.then(Boolean, () => false)) return connection
    await pause(100)
  }
  throw new Error(`${executable} doesn't start; is its profile in use?`)
}
