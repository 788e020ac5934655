// Writes log messages to the console, to crash reports and, if the user is known, to the user's log in the cloud.
import { buildConsoleLine, type LogData, LogLevel } from './console-line'
import { addBreadcrumb, captureException, getSessionId } from './crash-reports'
import { formatLogFields, maskFieldText } from './log-fields'
import { getLogShipper, type LogShipper } from './log-shipping'
import { maskDigitRuns } from './private-data'

/** Identifies the user's log in the cloud. Without it, nothing is sent there. */
export interface CloudWatchLogMetadata {
  pbxId: number
  userId: number
}

export class Logger {
  constructor(
    readonly tag: string,
    /** A function if the user can change during the lifetime of the logger. */
    private readonly owner?: CloudWatchLogMetadata | (() => CloudWatchLogMetadata | undefined),
  ) {}

  get cloudwatchMetadata(): CloudWatchLogMetadata | undefined {
    return typeof this.owner === 'function' ? this.owner() : this.owner
  }

  debug(message: string, data?: LogData): void {
    this.log(LogLevel.DEBUG, message, undefined, data)
  }

  info(message: string, data?: LogData): void {
    this.log(LogLevel.INFO, message, undefined, data)
  }

  warn(message: string, data?: LogData): void {
    this.log(LogLevel.WARN, message, undefined, data)
  }

  error(message: string, error?: unknown, data?: LogData): void {
    this.log(LogLevel.ERROR, message, error, data)
  }

  log(level: LogLevel, message: string, error?: unknown, data?: LogData): void {
    const now = new Date().toISOString()
    console.log(buildConsoleLine({ tag: this.tag, level, message, error, data, time: now }))
    this.#report(level, message, error, { ...data, timestamp: now })
    if (level !== LogLevel.DEBUG) {
      const fields = formatLogFields(data, error)
      const line = [
        now,
        this.tag,
        level,
        `session_id=${getSessionId()}`,
        message,
        ...(fields ? [fields] : []),
      ]
      this.#findShipper()?.log(line.join(' | '))
    }
  }

  /** Sends the buffered lines of the user's log. */
  async flush(): Promise<void> {
    await this.#findShipper()?.flush()
  }

  #findShipper(): LogShipper | undefined {
    const metadata = this.cloudwatchMetadata
    if (!metadata) return undefined
    const { pbxId, userId } = metadata
    return getLogShipper(`pbx/${pbxId}/user/${userId}/user.log`)
  }

  /** Adds the message to crash reports, without phone numbers. */
  #report(level: LogLevel, originalMessage: string, error: unknown, fields: LogData): void {
    const message = maskDigitRuns(originalMessage)
    const data = maskTexts(fields)
    switch (level) {
      case LogLevel.DEBUG:
        break
      case LogLevel.INFO:
        addBreadcrumb({ level: 'info', category: this.tag, message, data })
        break
      case LogLevel.WARN:
        addBreadcrumb({ level: 'warning', category: this.tag, message, data })
        break
      case LogLevel.ERROR:
        captureException(toException(error, message), { extra: data })
        break
    }
  }
}

function toException(error: unknown, message: string): Error {
  if (error instanceof Error) return error
  const hasMessage = typeof error === 'object' && error !== null && 'message' in error
  return new Error(hasMessage ? maskDigitRuns(String(error.message)) : message)
}

function maskTexts(data: LogData): LogData {
  return Object.fromEntries(
    Object.entries(data).map(([key, value]) => [
      key,
      typeof value === 'string' ? maskFieldText(key, value) : value,
    ]),
  )
}
