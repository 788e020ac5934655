import { useMutation } from '@tanstack/react-query'
import { AuthAnalyticsEvent } from '@/core/analytics/authentication-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import type { LoginRefusal, TokenPair } from '@/core/service/auth'
import { getLegacyApiClient } from '@/core/session/legacy-client'
import { findLoginProblem, type LoginProblem } from './login-problem'

interface Credentials {
  username: string
  password: string
}

/** One attempt at a time; `problem` is why the last one failed. */
export function useLoginWithPassword(onSuccess: (tokens: TokenPair) => void) {
  const { mutate, reset, isPending, error } = useMutation<TokenPair, LoginProblem, Credentials>({
    mutationFn: async credentials => {
      const answer = await getLegacyApiClient().loginByEmail(credentials)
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
    // An attempt without a network fails at once, and nothing keeps the password.
    networkMode: 'always',
    gcTime: 0,
  })
  return { login: mutate, clearProblem: reset, isPending, problem: error }
}
