// Adds the access token to requests. If the service rejects it, the token is refreshed and the request is repeated.
import { Mutex } from 'async-mutex'
import { type AxiosResponse, isAxiosError } from 'axios'
import type { ApiResponse } from './api-response'
import type { HttpClient } from './http-client'

declare module 'axios' {
  interface AxiosRequestConfig {
    /**
     * Marks a repeated request. If that one fails too, its error is passed on without another
     * refresh, which rules out an endless loop.
     */
    isAuthRetry?: boolean
  }
}

export interface AuthFailure {
  type: 'invalid_authentication' | 'no_auth_data' | 'refresh_failed' | 'refresh_exception'
  error: unknown
}

/** Functions that give a client access to the tokens. */
export interface TransportAuthOptions {
  getAuthData: () => { accessToken: string | null; refreshToken: string | null }
  /** Refreshes the tokens. Afterwards, `getAuthData` returns the new ones. */
  refreshToken: () => Promise<ApiResponse<unknown>>
  onAuthFailure: (failure: AuthFailure) => void
}

const UNAUTHORIZED = 401
const INVALID_AUTHENTICATION = 'Your authentication is invalid.'

export function installAuthInterceptors(clients: HttpClient[], auth: TransportAuthOptions): void {
  // Shared by the given clients, so a refresh that one of them starts also holds back new requests
  // of the others.
  const refreshMutex = new Mutex()
  for (const { requester } of clients) {
    requester.interceptors.request.use(async config => {
      // A request that starts during a refresh waits here and then reads the new token. A repeated
      // request passes here too, which replaces its rejected header.
      await refreshMutex.waitForUnlock()
      const { accessToken } = auth.getAuthData()
      if (accessToken) config.headers.setAuthorization(toBearer(accessToken))
      return config
    })

    requester.interceptors.response.use(undefined, async (error: unknown): Promise<AxiosResponse> => {
      if (!isAxiosError(error) || !error.config || error.config.isAuthRetry) throw error
      const { config, response } = error
      if (response?.status !== UNAUTHORIZED) {
        if (response?.data?.message === INVALID_AUTHENTICATION) {
          auth.onAuthFailure({ type: 'invalid_authentication', error: response.data })
        }
        throw error
      }
      const rejectedHeader = config.headers.getAuthorization()
      const hasNewToken = await refreshMutex.runExclusive(() => refreshRejectedToken(rejectedHeader, auth))
      if (!hasNewToken) throw error
      return requester.request({ ...config, headers: config.headers.toJSON(), isAuthRetry: true })
    })
  }
}

/**
 * Refreshes a rejected token. Returns whether there is a new one, possibly because another request has refreshed it.
 */
async function refreshRejectedToken(rejectedHeader: unknown, auth: TransportAuthOptions): Promise<boolean> {
  try {
    const { accessToken, refreshToken } = auth.getAuthData()
    if (!refreshToken) {
      const error = { code: 'no_auth_data', message: 'No auth data available' }
      auth.onAuthFailure({ type: 'no_auth_data', error })
      return false
    }
    // If two requests sent with token A are both rejected, the first to get the mutex refreshes A
    // to B. The second then compares `Bearer A` with `Bearer B`, and is repeated without another
    // refresh.
    if (accessToken && rejectedHeader !== toBearer(accessToken)) return true
    // The refresh must not go through one of these clients. Their request interceptor would wait
    // for the mutex that is held here, and neither would finish.
    const response = await auth.refreshToken()
    if (!response.ok) auth.onAuthFailure({ type: 'refresh_failed', error: response.data })
    return response.ok
  } catch (error) {
    // An exception counts as no new token, so the caller gets the original 401 error and not the
    // one of the refresh.
    auth.onAuthFailure({ type: 'refresh_exception', error })
    return false
  }
}

function toBearer(accessToken: string): string {
  return `Bearer ${accessToken}`
}
