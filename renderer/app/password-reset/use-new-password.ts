import { useMutation } from '@tanstack/react-query'
import { useNavigate } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import type { PasswordResetFailure, PasswordResetOutcome } from './reset-outcome'
import { trackReset } from './track-reset'

interface NewPassword {
  send: (password: string) => void
  isSubmitting: boolean
  /** Nothing was sent yet. */
  isUntried: boolean
  /** Why the last attempt came to nothing. */
  failure: PasswordResetFailure | undefined
}

/** Sends a new password, and leads to the sign-in page once it counts. */
export function useNewPassword(confirm: (password: string) => Promise<PasswordResetOutcome>): NewPassword {
  const navigate = useNavigate()
  const { mutate, isPending, isIdle, data } = useMutation({
    mutationFn: confirm,
    onSuccess: outcome => {
      trackReset('confirm', outcome)
      // The link is spent: no step back leads to it.
      if (outcome.kind === 'completed') navigate(`${AppRoute.LOGIN}?passwordReset=1`, { replace: true })
    },
    // Nothing keeps the password.
    gcTime: 0,
  })
  return {
    send: mutate,
    isSubmitting: isPending,
    isUntried: isIdle,
    failure: data?.kind === 'failed' ? data : undefined,
  }
}
