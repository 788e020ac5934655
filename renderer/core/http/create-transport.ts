import { installAuthInterceptors, type TransportAuthOptions } from './auth-interceptors'
import { createHttpClient, type HttpClient, type HttpClientOptions } from './http-client'
import { installSessionExpiredGuard } from './session-expired-guard'

const TIMEOUT_MS = 30_000

/** Creates a client whose requests contain the access token, and fail after the session has expired. */
export function createHttpTransport(
  options: HttpClientOptions & { auth: TransportAuthOptions; isSessionExpired: () => boolean },
): HttpClient {
  const client = createHttpClient({ timeout: TIMEOUT_MS, ...options })
  installAuthInterceptors([client], options.auth)
  installSessionExpiredGuard([client], options.isSessionExpired)
  return client
}
