// Password resets on the gateway. The user is signed out, so the requests contain no access token.
import type { ApiTransport } from '../http/transport'
import { createRequestBuilders } from './route'

export interface PasswordResetRoutes {
  'POST /customers/v1/password-reset/request': { body: { login: string } }
  'POST /customers/v1/password-reset/validate': { body: { token: string } }
  'POST /customers/v1/password-reset/confirm': { body: { token: string; new_password: string } }
}

export function createGatewayPasswordResetApi(transport: ApiTransport) {
  const { send } = createRequestBuilders<PasswordResetRoutes>(transport)
  return {
    request: (login: string) => send('POST /customers/v1/password-reset/request')({ login }),
    validate: (token: string) => send('POST /customers/v1/password-reset/validate')({ token }),
    confirm: (token: string, newPassword: string) =>
      send('POST /customers/v1/password-reset/confirm')({ token, new_password: newPassword }),
  }
}
