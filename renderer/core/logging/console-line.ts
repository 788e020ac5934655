// Formats log lines for the console. Escape sequences color them in browsers and terminals.
export const LogLevel = { DEBUG: 'DEBUG', INFO: 'INFO', WARN: 'WARN', ERROR: 'ERROR' } as const
export type LogLevel = (typeof LogLevel)[keyof typeof LogLevel]

export type LogData = Record<string, unknown>

interface ConsoleEntry {
  tag: string
  level: LogLevel
  message: string
  error: unknown
  data: LogData | undefined
  time: string
}

const RESET = '\x1b[0m'
const BOLD = '\x1b[1m'
const DIM = '\x1b[2m'
const ITALIC = '\x1b[3m'
const BLACK = '\x1b[30m'
const RED = '\x1b[31m'
const WHITE = '\x1b[37m'
const GRAY = '\x1b[90m'
const ON_RED = '\x1b[41m'
const ON_YELLOW = '\x1b[43m'
const ON_WHITE = '\x1b[47m'
const ON_GRAY = '\x1b[100m'

const LEVEL_STYLES: Record<LogLevel, { label: string; tag: string; message: string }> = {
  DEBUG: { label: BOLD + BLACK + ON_GRAY, tag: DIM + BOLD, message: DIM },
  INFO: { label: BOLD + BLACK + ON_WHITE, tag: BOLD, message: '' },
  WARN: { label: BOLD + BLACK + ON_YELLOW, tag: BOLD, message: '' },
  ERROR: { label: BOLD + WHITE + ON_RED, tag: BOLD + RED, message: RED },
}
const DATA_STYLE = DIM + ITALIC + GRAY

// Some consoles print the source position before the line. The backspaces move the label over it.
const STEP_BACK = '\b'.repeat(6)

export function buildConsoleLine({ tag, level, message, error, data, time }: ConsoleEntry): string {
  const styles = LEVEL_STYLES[level]
  const allFields = { ...data, ...getErrorFields(error) }
  return [
    `${RESET}${styles.label}${STEP_BACK} ${level} `,
    `${RESET}${styles.tag} ${tag}: `,
    `${RESET}${GRAY}[${time}] `,
    `${RESET}${styles.message}${message}`,
    Object.keys(allFields).length > 0 ? `${RESET}${DATA_STYLE} ${toJson(allFields)}` : '',
    RESET,
  ].join('')
}

function getErrorFields(error: unknown): { error?: unknown } {
  const hasMessage = typeof error === 'object' && error !== null && 'message' in error && error.message
  return hasMessage ? { error: error.message } : {}
}

/** Formats data as JSON. If that isn't possible, returns the names of the fields, so that logging never throws. */
function toJson(data: LogData): string {
  try {
    return JSON.stringify(data, null, 2)
  } catch (error) {
    return `(${Object.keys(data).join(', ')}: ${error})`
  }
}
