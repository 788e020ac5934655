// Selects and formats the data that log lines may send to the cloud. It must not contain phone numbers of patients.
import type { LogData } from './console-line'
import { maskDigitRuns } from './private-data'

/** Only these keys are sent. Add a key here to see it in the cloud log. */
const SHIPPED_KEYS = new Set([
  'activeCallExists',
  'activeCallIsOnHold',
  'activeCallStatus',
  'activeCallUuid',
  'afterMs',
  'ageSeconds',
  'apiStatus',
  'attempt',
  'brands',
  'brave',
  'callSource',
  'callStatus',
  'callUuid',
  'direction',
  'errorType',
  'extensionId',
  'framesReceived',
  'freezes',
  'frozenMs',
  'hadDisconnect',
  'hasEndButton',
  'hasHoldAndParkButtons',
  'hiddenMs',
  'isAtMaxCallLimit',
  'isClickToCall',
  'isOnHold',
  'isPageOrIntercom',
  'isQueueCall',
  'layer',
  'lifeMs',
  'pageTimerLateMs',
  'pbxId',
  'pingsReceived',
  'platformVersion',
  'previousStatus',
  'probesSent',
  'problem',
  'reason',
  'remainingMs',
  'skewMs',
  'socketLifeMs',
  'socketState',
  'standalone',
  'status',
  'tabs',
  'visibility',
  'wasDiscarded',
])

const MAX_VALUE_LENGTH = 200

/** Hides phone numbers in the text of a field. IDs stay readable. */
export function maskFieldText(key: string, text: string): string {
  return /(?:Uuid|Id)$/.test(key) ? text : maskDigitRuns(text)
}

/** Returns text such as `pbxId=7 activeCallStatus=CONNECTED error="TypeError: boom"`. */
export function formatLogFields(data: LogData = {}, error?: unknown): string {
  const fields = Object.entries(data)
    .filter(([key]) => SHIPPED_KEYS.has(key))
    .map(([key, value]) => [key, formatLogValue(key, value)])
  const exception = error instanceof Error ? error : data.error
  if (exception instanceof Error) {
    fields.push(['error', formatLogValue('error', `${exception.name}: ${exception.message}`)])
  }
  return fields
    .filter(([, text]) => text !== undefined)
    .map(([key, text]) => `${key}=${text}`)
    .join(' ')
}

/** Returns undefined for values that can't be written briefly, such as objects. */
function formatLogValue(key: string, value: unknown): string | undefined {
  if (value === null || typeof value === 'boolean' || Number.isFinite(value)) return String(value)
  if (typeof value !== 'string') return undefined
  const text = maskFieldText(key, value)
  const truncated = text.length > MAX_VALUE_LENGTH ? `${text.slice(0, MAX_VALUE_LENGTH)}…` : text
  return /^[\w.:@/+-]+$/.test(truncated) ? truncated : JSON.stringify(truncated)
}
