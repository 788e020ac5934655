// What of a log call's data may leave the machine, and in which form: phone numbers of patients must not.
import type { LogData } from './console-line'
import { maskDigitRuns } from './private-data'

/** Only these keys are ever shipped. Whoever wants to see another one in the user's log adds it here. */
const SHIPPED_KEYS = new Set([
  'activeCallExists',
  'activeCallIsOnHold',
  'activeCallStatus',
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
  'hiddenMs',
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

const LONGEST_VALUE = 200

/** `pbxId=7 activeCallStatus=CONNECTED error="TypeError: boom"` */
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

/** Nothing for a value that has no short form. */
function formatLogValue(key: string, value: unknown): string | undefined {
  if (value === null || typeof value === 'boolean' || Number.isFinite(value)) return String(value)
  if (typeof value !== 'string') return undefined
  const text = /(?:Uuid|Id)$/.test(key) ? value : maskDigitRuns(value)
  const short = text.length > LONGEST_VALUE ? `${text.slice(0, LONGEST_VALUE)}…` : text
  return /^[\w.:@/+-]+$/.test(short) ? short : JSON.stringify(short)
}
