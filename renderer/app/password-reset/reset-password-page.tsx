/*
 * Connects the form to the legacy reset service: the route parameters identify the link,
 * useSubmitNewPassword sends the password, and a failure is turned into the errors of the form.
 * The link isn't checked beforehand, so an invalid one shows only after sending.
 */
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import type { FailedPasswordResetOutcome } from './reset-outcome'
import { ResetPasswordForm } from './reset-password-form'
import { submitNewPasswordToLegacyApi } from './reset-requests'
import { useSubmitNewPassword } from './use-new-password'

/** Opened by the links of the legacy reset service. */
export function ResetPasswordPage() {
  const { t } = useTranslation()
  const { uidb64, token } = useParams()
  const { send, isSubmitting, failure } = useSubmitNewPassword(password =>
    submitNewPasswordToLegacyApi(uidb64 ?? '', token ?? '', password),
  )
  // Field errors take the place of a general one. An empty list counts as none, so the generic
  // text appears.
  const findGeneralError = ({ fieldErrors, generalError }: FailedPasswordResetOutcome) =>
    fieldErrors?.length ? undefined : generalError || t('common.genericError')
  return (
    <ResetPasswordForm
      isSubmitting={isSubmitting}
      tokenInvalid={failure?.reasonCode === 'token_invalid'}
      generalError={failure && findGeneralError(failure)}
      fieldErrors={failure?.fieldErrors ?? []}
      onSubmit={password => uidb64 && token && send(password)}
    />
  )
}
