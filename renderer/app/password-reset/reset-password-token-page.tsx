/*
 * Handles a reset link of the gateway: checks the token when the page opens, offers the form
 * unless the token is refused, and sends the new password with the same token. useLinkState
 * follows the check and useSubmitNewPassword the sending; TokenReset merges both into the props of
 * the form.
 */
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { formatPasswordErrors } from './password-errors'
import { ResetPasswordForm } from './reset-password-form'
import { submitNewPasswordToGateway, validateResetToken } from './reset-requests'
import { trackPasswordReset } from './track-reset'
import { useSubmitNewPassword } from './use-new-password'

/** Opened by the links of the gateway's reset service. */
export function ResetPasswordTokenPage() {
  const { token = '' } = useParams()
  // The key remounts TokenReset for another token, which drops the typed password and the states
  // of the previous link.
  return <TokenReset key={token} token={token} />
}

type LinkState = 'checking' | 'ready' | 'invalid' | 'unverified'

function TokenReset({ token }: { token: string }) {
  const { t } = useTranslation()
  const link = useLinkState(token)
  const { send, isSubmitting, isIdle, failure } = useSubmitNewPassword(password =>
    submitNewPasswordToGateway(token, password),
  )
  const findGeneralError = () => {
    // If checking the link failed, the user may still send a password, which shows whether the link is valid.
    if (isIdle) return link === 'unverified' ? t('common.genericError') : undefined
    // The reasons for a rejected password appear as fieldErrors, so a general error would be
    // superfluous.
    if (!failure || failure.reasonCode === 'validation') return undefined
    return failure.reasonCode === 'throttled' ? t('resetPassword.tooManyAttempts') : t('common.genericError')
  }
  return (
    <ResetPasswordForm
      isSubmitting={isSubmitting}
      isCheckingLink={link === 'checking'}
      tokenInvalid={link === 'invalid' || failure?.reasonCode === 'token_invalid'}
      generalError={findGeneralError()}
      fieldErrors={failure?.fieldErrors ? formatPasswordErrors(t, failure.fieldErrors) : []}
      onSubmit={send}
    />
  )
}

function useLinkState(token: string): LinkState {
  // An empty token is invalid from the start, and the effect then sends no request.
  const [state, setState] = useState<LinkState>(token ? 'checking' : 'invalid')
  useEffect(() => {
    if (!token) return
    let isShown = true
    validateResetToken(token).then(outcome => {
      // Ignores a response that arrives after unmounting or for an earlier token, so it is neither
      // tracked nor shown.
      if (!isShown) return
      trackPasswordReset('validate', outcome)
      if (outcome.kind !== 'failed') setState('ready')
      else setState(outcome.reasonCode === 'token_invalid' ? 'invalid' : 'unverified')
    })
    return () => {
      isShown = false
    }
  }, [token])
  return state
}
