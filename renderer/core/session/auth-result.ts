import { addBreadcrumb } from '@/core/logging/crash-reports'

type AuthenticationType = 'REFRESH_APP_SESSION_JWTS' | 'INVALID_AUTHENTICATION'

/** Notes for crash reports whether the service accepted the user's tokens. The tokens themselves stay out of them. */
export function noteAuthResult(authenticationType: AuthenticationType, ok: boolean): void {
  const message = 'AUTH_RESULT_CALLBACK_INVOKED'
  addBreadcrumb({ category: 'api-auth', message, data: { authenticationType, ok } })
}
