import type { FailedApiResponse } from '@/core/http/api-response'
import { isHttpUrl } from '@/core/page/link-target'
import type { LoginRejection } from '@/core/service/auth'

type PasswordResetNotice = LoginRejection & { message: string }

/**
 * Why a sign-in failed: the user must do something first, the service rejected the credentials, or it is unavailable.
 */
export type LoginError =
  { kind: 'notice'; notice: PasswordResetNotice } | { kind: 'rejected' } | { kind: 'unavailable' }

const NOTICE_CODES = [
  'password_update_support_form',
  'password_reset_email_sent',
  'password_update_admin_notified',
  'password_reset_required',
]

const TOO_MANY_REQUESTS = 429

export function classifyLoginError({ status, data }: FailedApiResponse): LoginError {
  if (isPasswordResetNotice(data)) return { kind: 'notice', notice: data }
  const isRejection = status >= 400 && status < 500 && status !== TOO_MANY_REQUESTS
  return { kind: isRejection ? 'rejected' : 'unavailable' }
}

function isPasswordResetNotice(data: unknown): data is PasswordResetNotice {
  if (typeof data !== 'object' || data === null || !('code' in data) || !('message' in data)) return false
  return (
    NOTICE_CODES.some(code => code === data.code) && typeof data.message === 'string' && data.message !== ''
  )
}

/** Returns the link of a notice. Accepts only web addresses, because the notice comes from outside. */
export function getLoginNoticeActionUrl(notice: LoginRejection): string | undefined {
  return [notice.action_url, notice.support_form_url].find(address => address && isHttpUrl(address))
}
