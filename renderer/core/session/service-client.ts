// The HTTP clients for the service: one that sends the user's tokens, and a plain one for sign-in and token refresh.
import { SharedAnalyticsEvent } from '@/core/analytics/shared-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import type { ApiResponse } from '@/core/http/api-response'
import type { TransportAuthOptions } from '@/core/http/auth-interceptors'
import { createHttpTransport } from '@/core/http/create-transport'
import { createHttpClient } from '@/core/http/http-client'
import { installRateLimitCoalescer } from '@/core/http/rate-limit'
import type { ApiTransport } from '@/core/http/transport'
import { setSpanOutcome, TracedFlow, traceFlow } from '@/core/logging/crash-reports'
import { BaseUrl } from '@/core/platform/base-url'
import type { AuthRoutes, TokenPair } from '@/core/service/auth'
import { ApiRoutes } from './api-routes'
import { endSessionAfterAuthFailure } from './auth-failure'
import { getAuthState } from './auth-state'
import { isSessionExpired } from './session-expiry'
import { TokenRefresh } from './token-refresh'

const TIMEOUT_MS = 10_000

function createLegacyApiClient() {
  const publicClient = createHttpClient({ baseURL: BaseUrl.VANTRI_API, timeout: TIMEOUT_MS })
  const tokenRefresh = new TokenRefresh(publicClient)
  const auth: TransportAuthOptions = {
    getAuthData: () => {
      const { appSessionJwts } = getAuthState()
      return {
        accessToken: appSessionJwts?.access_token ?? null,
        refreshToken: appSessionJwts?.refresh_token ?? null,
      }
    },
    refreshToken: () => tokenRefresh.getRefreshToken(),
    onAuthFailure: failure => endSessionAfterAuthFailure(failure, tokenRefresh),
  }
  const authenticatedClient = createHttpTransport({
    baseURL: BaseUrl.VANTRI_API,
    timeout: TIMEOUT_MS,
    headers: { Accept: 'application/json; indent=4' },
    auth,
    isSessionExpired,
  })
  const rateLimit = installRateLimitCoalescer([publicClient, authenticatedClient], {
    onRateLimited: ({ url, count }) =>
      telemetry.track(AnalyticsNamespace.SHARED, SharedAnalyticsEvent.RateLimitError, { route: url, count }),
  })

  return {
    /** Lets clients for other hosts use the same tokens. */
    auth,
    getRefreshToken: () => tokenRefresh.getRefreshToken(),
    isRefreshTokenRejected: () => tokenRefresh.isRefreshTokenRejected(),
    getHttpTransport: (): ApiTransport => authenticatedClient,
    /** For requests without a signed-in user. They contain no token, and an error response doesn't end the session. */
    getPublicTransport: (): ApiTransport => publicClient,
    /** Reports the rate-limited requests since the last report. */
    flushRateLimits: rateLimit.flush,

    loginByEmail: (credentials: AuthRoutes['POST /api/token/']['body']): Promise<ApiResponse<TokenPair>> =>
      traceFlow(TracedFlow.Login, async span => {
        const response = await publicClient.post<TokenPair>(ApiRoutes.LOGIN, credentials)
        setSpanOutcome(span, response.ok)
        return response
      }),
    getCallByLegUuid: (uuid: string, signal: AbortSignal) =>
      authenticatedClient.get<{ status?: string | null }>(`/app/v1/calls/${uuid}/`, {}, { signal }),
    putQueueLogin: (extensionId: number) =>
      authenticatedClient.put<unknown>(ApiRoutes.QUEUE_LOG_IN.replace('{extensionId}', String(extensionId))),
    putQueueLogout: (extensionId: number) =>
      authenticatedClient.put<unknown>(ApiRoutes.QUEUE_LOG_OUT.replace('{extensionId}', String(extensionId))),
  }
}

const legacyApiClient = createLegacyApiClient()

export function getLegacyApiClient(): typeof legacyApiClient {
  return legacyApiClient
}
