import { useMutation } from '@tanstack/react-query'
import { useNavigate } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import type { FailedPasswordResetOutcome, PasswordResetOutcome } from './reset-outcome'
import { trackPasswordReset } from './track-reset'

interface NewPassword {
  send: (password: string) => void
  isSubmitting: boolean
  /** Whether no password has been sent yet. */
  isIdle: boolean
  /** Why the last attempt failed. */
  failure: FailedPasswordResetOutcome | undefined
}

/**
 * Returns a function that sends a new password and opens the sign-in page after a success, and the state of the
 * request.
 */
export function useSubmitNewPassword(
  confirm: (password: string) => Promise<PasswordResetOutcome>,
): NewPassword {
  const navigate = useNavigate()
  const { mutate, isPending, isIdle, data } = useMutation({
    mutationFn: confirm,
    onSuccess: outcome => {
      trackPasswordReset('confirm', outcome)
      // The link can't be used again, so the Back button must not return to it.
      if (outcome.kind === 'completed') navigate(`${AppRoute.LOGIN}?passwordReset=1`, { replace: true })
    },
    // Removes the password from the mutation cache as soon as the page closes.
    gcTime: 0,
  })
  return {
    send: mutate,
    isSubmitting: isPending,
    isIdle,
    failure: data?.kind === 'failed' ? data : undefined,
  }
}
