// What of a log call's data may leave the machine, and in which form: phone numbers of patients must not.
import type { LogData } from './console-line'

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

/** Hides whatever may be a phone number; dates and network addresses stay readable. */
export function maskDigitRuns(text: string): string {
  return text.replace(/\+?\(?\d[\d\s().-]{5,}\d/g, run => {
    let masked = ''
    let pending = ''
    for (const piece of run.split(/(\s+|[()])/)) {
      if (isDate(piece) || isNetworkAddress(piece)) {
        masked += maskNumber(pending) + piece
        pending = ''
      } else pending += piece
    }
    return masked + maskNumber(pending)
  })
}

function maskNumber(text: string): string {
  const isLongEnough = text.replace(/\D/g, '').length >= 7
  return isLongEnough ? text.replace(/\+?\(?\d(?:[\d\s().-]*\d)?/, '[digits]') : text
}

function isDate(text: string): boolean {
  return /^\d{4}-\d{2}-\d{2}$/.test(text)
}

function isNetworkAddress(text: string): boolean {
  return /^\d{1,3}(?:\.\d{1,3}){3}$/.test(text)
}
