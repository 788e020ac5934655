// Requests a fax that was shared as a link, and returns the next state of the page for each response.
import type { ApiFamilies } from '@/core/service/api-families'
import type { SecureFaxResponse } from '@/core/service/auth'

/** Statuses of links that can't be used any more. */
const SECURE_FAX_TERMINAL_STATUSES = [
  'not_found',
  'expired',
  'disabled',
  'max_downloads_reached',
  'too_many_attempts',
] as const
/** Errors that the password form shows. */
const SECURE_FAX_ERROR_CODES = ['password_required', 'invalid_password', 's3_error', 'throttled'] as const
const SECURE_FAX_KNOWN_CODES = [...SECURE_FAX_TERMINAL_STATUSES, ...SECURE_FAX_ERROR_CODES]

type TerminalStatus = (typeof SECURE_FAX_TERMINAL_STATUSES)[number]
type SecureFaxErrorCode = (typeof SECURE_FAX_ERROR_CODES)[number] | 'unknown'
type SecureFaxCode = TerminalStatus | SecureFaxErrorCode

export interface SecureFaxPasswordFailure {
  code: SecureFaxErrorCode
  /** The message of the service. */
  message?: string
  attemptsRemaining?: number | undefined
}

export interface UnlockedSecureFax {
  fromNumber: string
  toNumber: string
  receivedAt: string
  thumbnailUrl: string
  /** A signed address, which soon expires. */
  downloadUrl: string
  downloadsRemaining: number
}

export type SecureFaxState =
  | { phase: 'checking_status' }
  | { phase: 'status_invalid'; status: TerminalStatus | 'throttled' | 'unknown' }
  | { phase: 'awaiting_password'; passwordError?: SecureFaxPasswordFailure }
  | { phase: 'submitting_password' }
  | { phase: 'download_ready'; fax: UnlockedSecureFax; preview: Blob }
  | { phase: 'download_fetch_error'; fax: UnlockedSecureFax; message: string }

type SecureFaxApi = Pick<ApiFamilies['auth'], 'getSecureFaxStatus' | 'downloadSecureFax'>

/** Checks whether the link is still valid, and returns the next state of the page. */
export async function fetchInitialSecureFaxState(
  api: SecureFaxApi,
  token: string | undefined,
): Promise<SecureFaxState> {
  if (!token) return { phase: 'status_invalid', status: 'not_found' }
  const response = await api.getSecureFaxStatus(token)
  if (response.ok) {
    const status = readField(response.data, 'status')
    if (status === 'valid') return { phase: 'awaiting_password' }
    return { phase: 'status_invalid', status: isTerminal(status) ? status : 'unknown' }
  }
  const code = getSecureFaxErrorCode(response.data)
  const isKnownStatus = isTerminal(code) || code === 'throttled'
  return { phase: 'status_invalid', status: isKnownStatus ? code : 'unknown' }
}

/** Requests the fax with the password, and returns the next state of the page. */
export async function submitSecureFaxPassword(
  api: SecureFaxApi,
  token: string,
  password: string,
): Promise<SecureFaxState> {
  if (!password) return { phase: 'awaiting_password', passwordError: { code: 'password_required' } }
  const response = await api.downloadSecureFax(token, password)
  if (response.ok) {
    if (response.data) return downloadSecureFaxPreview(toSecureFaxDownload(response.data))
    return { phase: 'awaiting_password', passwordError: { code: 'unknown' } }
  }
  const code = getSecureFaxErrorCode(response.data)
  if (isTerminal(code)) return { phase: 'status_invalid', status: code }
  const attempts = readField(response.data, 'attempts_remaining')
  return {
    phase: 'awaiting_password',
    passwordError: {
      code,
      message: secureFaxErrorMessage(response.data),
      attemptsRemaining: code === 'invalid_password' && typeof attempts === 'number' ? attempts : undefined,
    },
  }
}

/** Fetches the file of an unlocked fax without saving it, and returns the next state of the page, which contains it. */
export async function downloadSecureFaxPreview(fax: UnlockedSecureFax): Promise<SecureFaxState> {
  try {
    const response = await fetch(fax.downloadUrl, { credentials: 'omit' })
    if (!response.ok) throw new Error(`Failed to fetch preview (${response.status})`)
    // The storage often sends no type, and browsers only display a file with the type of a PDF.
    const preview = new Blob([await response.arrayBuffer()], { type: 'application/pdf' })
    return { phase: 'download_ready', fax, preview }
  } catch (error) {
    return { phase: 'download_fetch_error', fax, message: error instanceof Error ? error.message : '' }
  }
}

function getSecureFaxErrorCode(body: unknown): SecureFaxCode {
  const code = readField(body, 'code')
  return SECURE_FAX_KNOWN_CODES.find(known => known === code) ?? 'unknown'
}

function secureFaxErrorMessage(body: unknown): string {
  return String(readField(body, 'detail') || readField(body, 'message') || '')
}

function toSecureFaxDownload(body: SecureFaxResponse): UnlockedSecureFax {
  return {
    fromNumber: body.from_number,
    toNumber: body.to_number,
    receivedAt: body.received_at,
    thumbnailUrl: body.thumbnail_url,
    downloadUrl: body.download_url,
    downloadsRemaining: body.downloads_remaining,
  }
}

function isTerminal(code: unknown): code is TerminalStatus {
  return SECURE_FAX_TERMINAL_STATUSES.some(status => status === code)
}

function readField(body: unknown, name: string): unknown {
  return typeof body === 'object' && body ? Reflect.get(body, name) : undefined
}
