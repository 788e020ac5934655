/*
 * Shows a form for an email address and, once a request counts as accepted, replaces it with a
 * message and a button to the login page. The feature flag selects the service for the request and
 * decides whether throttling gets a text of its own. Failures arrive as data of a successful
 * mutation and not as exceptions, so the page reads request.data for both results.
 */
import { useMutation } from '@tanstack/react-query'
import { Info } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { FeatureFlag, useFeatureFlag } from '@/core/analytics/feature-flags'
import { AppRoute } from '@/core/page/app-route'
import { VantriButton } from '@/ui/button/vantri-button'
import { Input } from '@/ui/fields/input'
import { AlertBanner } from '@/ui/text/alert-banner'
import { AuthForm, AuthFormReplacement, FormErrorMessage } from '../sign-in-frame/auth-form'
import styles from './password-reset.module.css'
import { BackToLoginLink, PasswordResetLayout } from './reset-layout'
import type { PasswordResetOutcome } from './reset-outcome'
import { trackPasswordReset } from './track-reset'

/** Requests an email with a link for a new password. */
export function ForgotPasswordPage() {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { isEnabled: usesGateway } = useFeatureFlag(FeatureFlag.PasswordResetCsEnabled)
  const [email, setEmail] = useState('')
  const login = email.trim().toLowerCase()
  const request = useMutation({
    mutationFn: () => sendRequest(login, usesGateway),
    // Runs for failed outcomes too, because sendRequest resolves with them.
    onSuccess: outcome => trackPasswordReset('request', outcome),
  })

  if (request.data?.kind === 'requested') {
    return (
      <PasswordResetLayout>
        <AuthFormReplacement>
          <AlertBanner type="primary" icon={<Info size={20} aria-hidden />}>
            {t('forgotPassword.successMessage')}
          </AlertBanner>
          <VantriButton onClick={() => navigate(AppRoute.LOGIN)}>{t('common.backToLogin')}</VantriButton>
        </AuthFormReplacement>
      </PasswordResetLayout>
    )
  }
  const isThrottled = request.data?.kind === 'failed' && request.data.reasonCode === 'throttled'
  // The submit handler checks the login and the pending state itself and doesn't rely on the
  // disabled button. A new mutate call clears request.data, so an old error disappears while the
  // next request runs.
  return (
    <PasswordResetLayout>
      <AuthForm onSubmit={() => login && !request.isPending && request.mutate()}>
        {request.data && (
          <FormErrorMessage>
            {isThrottled && usesGateway ? t('forgotPassword.tooManyRequests') : t('common.genericError')}
          </FormErrorMessage>
        )}
        <p className={styles.muted}>{t('forgotPassword.instructions')}</p>
        <Input
          id="email-input"
          type="email"
          name="email"
          autoComplete="username"
          label={t('forgotPassword.emailLabel')}
          hideLabel
          placeholder={t('forgotPassword.emailPlaceholder')}
          value={email}
          onChange={setEmail}
        />
        <VantriButton type="submit" disabled={!login} isLoading={request.isPending}>
          {t('forgotPassword.sendResetLink')}
        </VantriButton>
        <BackToLoginLink />
      </AuthForm>
    </PasswordResetLayout>
  )
}

/** This page is part of the main script, but the code for its requests is loaded only when needed. */
async function sendRequest(login: string, usesGateway: boolean): Promise<PasswordResetOutcome> {
  // Covers the import as well: if the script can't be loaded, the page shows an error as for a
  // failed connection, where a rejected mutation would leave request.data undefined and show
  // nothing.
  try {
    const { sendPasswordResetRequest } = await import('./reset-requests')
    // The await keeps a rejection inside the try block; a promise returned directly would bypass
    // the catch.
    return await sendPasswordResetRequest(login, usesGateway)
  } catch {
    return { kind: 'failed', reasonCode: 'network' }
  }
}
