import type { ApiTransport } from '../http/transport'
import { createRequestBuilders } from './route'

export interface TokenPair {
  access: string
  refresh: string
}

/** The reason why a sign-in was rejected, or what the user must do first. */
export interface LoginRejection {
  code?: string
  status?: number | string
  message?: string
  level?: string
  action_url?: string
  action_label?: string
  support_form_url?: string
}

/** A received fax that was shared as a link. Its URLs are signed and expire soon. */
export interface SecureFaxResponse {
  from_number: string
  to_number: string
  received_at: string
  thumbnail_url: string
  download_url: string
  downloads_remaining: number
}

export interface AuthRoutes {
  'POST /api/token/': { body: { username: string; password: string }; response: TokenPair }
  'POST /api/token/refresh/': { body: { refresh: string }; response: TokenPair }
  'POST /app/v1/password-reset/request/': { body: { email: string } }
  'POST /app/v1/password-reset/confirm/': { body: { uidb64: string; token: string; new_password: string } }
  'GET /v1/secure-faxes/{id}/': { response: { status: string } }
  'POST /v1/secure-faxes/{id}/download/': { body: { password: string }; response: SecureFaxResponse }
  'GET /pbxes/': { query: { limit: number } }
}

type ConnectionState = { connected: true } | { connected: false; reason: 'unauthorized' | 'network_error' }

/** Creates the requests for password resets, shared faxes and connection checks, but not for signing in. */
export function createPasswordAndSecureFaxApi(transport: ApiTransport) {
  const { call, find, send } = createRequestBuilders<AuthRoutes>(transport)
  return {
    requestPasswordReset: (email: string) => send('POST /app/v1/password-reset/request/')({ email }),

    confirmPasswordReset: (uidb64: string, token: string, newPassword: string) =>
      send('POST /app/v1/password-reset/confirm/')({ uidb64, token, new_password: newPassword }),

    getSecureFaxStatus: call('GET /v1/secure-faxes/{id}/'),

    downloadSecureFax: (id: string, password: string) =>
      send('POST /v1/secure-faxes/{id}/download/')(id, { password }),

    verifyConnection: async (): Promise<ConnectionState> => {
      const { ok, status } = await find('GET /pbxes/')({ limit: 1 })
      if (ok) return { connected: true }
      return { connected: false, reason: status === 401 || status === 403 ? 'unauthorized' : 'network_error' }
    },
  }
}
