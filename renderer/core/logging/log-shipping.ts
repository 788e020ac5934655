// Sends log lines to the cloud in batches, every ten seconds. Failed batches are retried, and callers don't get errors.
import { deployment } from '../platform/deployment'
import { getApiEnvironment } from '../platform/environment'
import { runWhenIdle } from '../platform/idle'
import { CloudLogClient } from './client/cloud-log-client'
import type { CloudLogRequest, CloudLogSettings } from './client/cloud-log-worker'
import {
  isDuplicateBatchError,
  isExpiredCredentialsError,
  isRejectedBatchError,
  isTransientSendError,
} from './client/send-errors'
import { captureException } from './crash-reports'

/** Sends the lines of a log stream. Its functions never throw. */
export interface LogShipper {
  log: (line: string) => void
  flush: () => Promise<void>
}

interface LogEvent {
  message: string
  /** In milliseconds since 1970. */
  timestamp: number
  /** Number of failed attempts, except those with a temporary cause such as the network or the clock. */
  attempts: number
  /** When sending this line first failed with a temporary cause. */
  transientSince: number | undefined
}

const SEND_INTERVAL_MS = 10_000
const MAX_BATCH_BYTES = 1_000_000
const EVENT_OVERHEAD_BYTES = 26
const MAX_BUFFERED_EVENTS = 10_000
const MAX_MESSAGE_BYTES = 249_974
const MAX_SEND_ATTEMPTS = 3
const MAX_TRANSIENT_AGE_MS = 3_600_000
/** The service rejects older lines. */
const MAX_EVENT_AGE_MS = 86_400_000

/** Matches ASCII text, whose size is known without encoding it. Nearly all lines match. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: they take one byte as well
const ASCII_TEXT = /^[\x00-\x7f]*$/
const encoder = new TextEncoder()
const settings = deployment.cloudLog[getApiEnvironment()]
let client: CloudLogClient | undefined

class CloudWatchLogShipper implements LogShipper {
  static readonly #instances = new Map<string, CloudWatchLogShipper>()

  static getInstance(settings: CloudLogSettings, logStreamName: string): CloudWatchLogShipper {
    const key = `${settings.logGroup}\n${logStreamName}`
    const shipper =
      CloudWatchLogShipper.#instances.get(key) ?? new CloudWatchLogShipper(settings, logStreamName)
    CloudWatchLogShipper.#instances.set(key, shipper)
    return shipper
  }

  #buffer: LogEvent[] = []
  #timer: ReturnType<typeof setTimeout> | undefined
  #isSending = false
  #hasStream = false

  private constructor(
    private readonly settings: CloudLogSettings,
    private readonly logStreamName: string,
  ) {}

  log(message: string): void {
    this.#buffer.push({
      message: truncateMessage(message),
      timestamp: Date.now(),
      attempts: 0,
      transientSince: undefined,
    })
    if (this.#buffer.length > MAX_BUFFERED_EVENTS) this.#buffer.shift()
    this.#startTimer()
  }

  /** Sends the buffered lines now. Does nothing if a batch is being sent. */
  async flush(): Promise<void> {
    this.#stopTimer()
    await this.#sendLogs()
  }

  #startTimer(): void {
    this.#timer ??= setTimeout(() => {
      this.#timer = undefined
      void this.#sendLogs()
    }, SEND_INTERVAL_MS)
  }

  #stopTimer(): void {
    clearTimeout(this.#timer)
    this.#timer = undefined
  }

  async #sendLogs(): Promise<void> {
    if (this.#isSending) return
    const batch = this.#takeBatch()
    this.#stopTimer()
    if (batch.length === 0) return
    this.#isSending = true
    try {
      await this.#send(batch)
    } catch (error) {
      await this.#handleSendError(error, batch)
    }
    this.#isSending = false
    this.#startTimer()
  }

  /** Removes the oldest lines from the buffer, up to the maximum batch size, and returns them. */
  #takeBatch(): LogEvent[] {
    const now = Date.now()
    const events = this.#buffer.filter(event => now - event.timestamp < MAX_EVENT_AGE_MS)
    const futureEvents = events.filter(event => event.timestamp > now)
    for (const event of futureEvents) event.timestamp = now
    if (futureEvents.length > 0) {
      console.warn(
        `CloudWatch: clock moved backward, clamped ${futureEvents.length} future-dated events to now`,
      )
    }
    events.sort((left, right) => left.timestamp - right.timestamp)
    let bytes = 0
    const end = events.findIndex((event, index) => {
      bytes += countBytes(event.message) + EVENT_OVERHEAD_BYTES
      return bytes > MAX_BATCH_BYTES || index === MAX_BUFFERED_EVENTS
    })
    const batch = end < 0 ? events : events.slice(0, end)
    this.#buffer = events.slice(batch.length)
    return batch
  }

  async #send(batch: LogEvent[]): Promise<void> {
    const { settings, logStreamName } = this
    if (!this.#hasStream) await sendToCloud({ task: 'ensureStream', settings, logStreamName })
    this.#hasStream = true
    await this.#put(batch)
  }

  #put(batch: LogEvent[], renewsCredentials = false): Promise<void> {
    const { settings, logStreamName } = this
    const events = batch.map(({ message, timestamp }) => ({ message, timestamp }))
    return sendToCloud({ task: 'put', settings, logStreamName, events, renewsCredentials })
  }

  async #handleSendError(error: unknown, batch: LogEvent[]): Promise<void> {
    if (isRejectedBatchError(error)) {
      dropRejectedBatch(error)
    } else if (isDuplicateBatchError(error)) {
      console.warn('CloudWatch: Logs already accepted')
    } else if (isExpiredCredentialsError(error)) {
      await this.#sendWithNewCredentials(batch)
    } else this.#requeueOrDrop(batch, error)
  }

  async #sendWithNewCredentials(batch: LogEvent[]): Promise<void> {
    console.warn('CloudWatch: Token or signature expired, refreshing credentials')
    try {
      await this.#put(batch, true)
    } catch (error) {
      if (isRejectedBatchError(error)) dropRejectedBatch(error)
      else this.#requeueOrDrop(batch, error)
    }
  }

  #requeueOrDrop(batch: LogEvent[], error: unknown): void {
    const now = Date.now()
    const isTransient = isTransientSendError(error)
    const retried = batch.filter(event => {
      if (isTransient) {
        event.transientSince ??= now
        return now - event.transientSince < MAX_TRANSIENT_AGE_MS
      }
      event.attempts++
      return event.attempts < MAX_SEND_ATTEMPTS
    })
    const dropped = batch.length - retried.length
    if (dropped > 0 && isTransient) {
      console.warn(`CloudWatch: dropping ${dropped} logs, unsendable for over ${MAX_TRANSIENT_AGE_MS}ms`)
    } else if (dropped > 0) {
      console.warn(`CloudWatch: dropping ${dropped} logs after ${MAX_SEND_ATTEMPTS} failed sends`)
      captureException(error)
    }
    if (retried.length === 0) return
    console.warn(`CloudWatch: send failed, re-queueing ${retried.length} logs`)
    const all = [...retried, ...this.#buffer]
    const excess = all.length - MAX_BUFFERED_EVENTS
    if (excess > 0) {
      console.warn(`CloudWatch: buffer full, discarding ${excess} of the logs just re-queued`)
    }
    this.#buffer = all.slice(-MAX_BUFFERED_EVENTS)
  }
}

/** Returns the log shipper of a stream, or undefined if the deployment has no cloud log. */
export function getLogShipper(logStreamName: string): LogShipper | undefined {
  return settings.logGroup ? CloudWatchLogShipper.getInstance(settings, logStreamName) : undefined
}

/** Sends a request to the cloud log. The client starts with the first request, when the page is idle. */
async function sendToCloud(request: CloudLogRequest): Promise<void> {
  if (!client) await new Promise<void>(runWhenIdle)
  if (!client || client.isBroken) client = new CloudLogClient()
  await client.send(request)
}

function dropRejectedBatch(error: unknown): void {
  console.warn('CloudWatch: batch rejected, dropping logs', error)
  captureException(error)
}

function truncateMessage(message: string): string {
  // A UTF-16 code unit takes at most three bytes in UTF-8.
  if (message.length * 3 <= MAX_MESSAGE_BYTES || countBytes(message) <= MAX_MESSAGE_BYTES) return message
  const bytes = encoder.encode(message).subarray(0, MAX_MESSAGE_BYTES - 3)
  // With `stream`, the decoder omits an incomplete character at the end.
  return `${new TextDecoder().decode(bytes, { stream: true })}...`
}

function countBytes(text: string): number {
  return ASCII_TEXT.test(text) ? text.length : encoder.encode(text).length
}
