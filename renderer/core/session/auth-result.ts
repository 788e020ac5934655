import { addBreadcrumb } from '@/core/logging/crash-reports'

type AuthenticationType = 'REFRESH_APP_SESSION_JWTS' | 'INVALID_AUTHENTICATION'

/** Adds to crash reports whether the service accepted the user's tokens, without the tokens themselves. */
export function addAuthResultBreadcrumb(authenticationType: AuthenticationType, ok: boolean): void {
  const message = 'AUTH_RESULT_CALLBACK_INVOKED'
  addBreadcrumb({ category: 'api-auth', message, data: { authenticationType, ok } })
}
