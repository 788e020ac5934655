import { useMutation } from '@tanstack/react-query'
import { AuthAnalyticsEvent } from '@/core/analytics/authentication-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { noop } from '@/core/page/noop'
import type { LoginRejection, TokenPair } from '@/core/service/auth'
import { classifyLoginError, type LoginError } from './login-error'

interface Credentials {
  username: string
  password: string
}

/** Loads the service client only when it is needed, so that it doesn't delay the first paint. */
async function loadClient() {
  try {
    return (await import('@/core/session/service-client')).getLegacyApiClient()
  } catch {
    throw { kind: 'unavailable' } satisfies LoginError
  }
}

/** Returns a function that signs the user in, and `problem`, which is why the last attempt failed. */
export function useLoginWithPassword(onSuccess: (tokens: TokenPair) => void) {
  const { mutate, reset, isPending, error } = useMutation<TokenPair, LoginError, Credentials>({
    mutationFn: async credentials => {
      const client = await loadClient()
      const response = await client.loginByEmail(credentials)
      if (!response.ok) {
        const rejection: LoginRejection =
          typeof response.data === 'object' && response.data ? response.data : {}
        telemetry.track(AnalyticsNamespace.AUTHENTICATION, AuthAnalyticsEvent.LoginFailed, {
          reasonCode: rejection.code ?? 'unknown',
          status: rejection.status,
        })
        throw classifyLoginError(response)
      }
      // A response without a token can't sign the user in.
      if (!response.data?.access) throw { kind: 'unavailable' } satisfies LoginError
      telemetry.track(AnalyticsNamespace.AUTHENTICATION, AuthAnalyticsEvent.LoginSucceeded)
      return response.data
    },
    onSuccess,
    // The form shows the error.
    onError: noop,
    // Removes the password from the mutation cache as soon as the page closes.
    gcTime: 0,
  })
  return { login: mutate, clearProblem: reset, isPending, problem: error }
}
