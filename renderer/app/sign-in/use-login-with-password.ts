import { useMutation } from '@tanstack/react-query'
import { AuthAnalyticsEvent } from '@/core/analytics/authentication-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { noop } from '@/core/page/noop'
import type { LoginRefusal, TokenPair } from '@/core/service/auth'
import { findLoginProblem, type LoginProblem } from './login-problem'

interface Credentials {
  username: string
  password: string
}

/** The way to the service isn't there before it is wanted: the first picture waits for nothing of it. */
async function loadClient() {
  try {
    return (await import('@/core/session/legacy-client')).getLegacyApiClient()
  } catch {
    throw { kind: 'unavailable' } satisfies LoginProblem
  }
}

/** One attempt at a time; `problem` is why the last one failed. */
export function useLoginWithPassword(onSuccess: (tokens: TokenPair) => void) {
  const { mutate, reset, isPending, error } = useMutation<TokenPair, LoginProblem, Credentials>({
    mutationFn: async credentials => {
      const client = await loadClient()
      const answer = await client.loginByEmail(credentials)
      if (!answer.ok) {
        const refusal: LoginRefusal = typeof answer.data === 'object' && answer.data ? answer.data : {}
        telemetry.track(AnalyticsNamespace.AUTHENTICATION, AuthAnalyticsEvent.LoginFailed, {
          reasonCode: refusal.code ?? 'unknown',
          status: refusal.status,
        })
        throw findLoginProblem(answer)
      }
      // A success without a token signs nobody in.
      if (!answer.data?.access) throw { kind: 'unavailable' } satisfies LoginProblem
      telemetry.track(AnalyticsNamespace.AUTHENTICATION, AuthAnalyticsEvent.LoginSucceeded)
      return answer.data
    },
    onSuccess,
    // The form says why.
    onError: noop,
    // Nothing keeps the password.
    gcTime: 0,
  })
  return { login: mutate, clearProblem: reset, isPending, problem: error }
}
