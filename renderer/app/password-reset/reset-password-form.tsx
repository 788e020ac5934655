/*
 * Renders one of three views for a reset link: a status line while the link is checked, a way to
 * request a new link if it is invalid, or the fields for a new password. The pages own the
 * requests and pass their state in as props. The form holds only the typed values, checks them
 * against the rules on each render, and calls onSubmit with the password once all rules are met.
 */
import { useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { VantriButton } from '@/ui/button/vantri-button'
import { classNames } from '@/ui/theme/class-names'
import {
  AuthForm,
  AuthFormReplacement,
  FieldErrorMessage,
  FormErrorMessage,
} from '../sign-in-frame/auth-form'
import { PasswordInput } from '../sign-in-frame/password-input'
import styles from './password-reset.module.css'
import { checkNewPasswordRules } from './password-rules'
import { BackToLoginLink, PasswordResetLayout } from './reset-layout'

interface ResetPasswordFormProps {
  isSubmitting: boolean
  /**
   * Replaces the fields by the view for a new link, which also discards what the user typed, since
   * that state lives in NewPasswordFields.
   */
  tokenInvalid: boolean
  isCheckingLink?: boolean
  generalError: string | undefined
  /**
   * Shown below the fields; a list that isn't empty also marks the first field as wrong.
   */
  fieldErrors: string[]
  onSubmit: (newPassword: string) => void
}

/** The form for a new password, for the links of both reset services. */
export function ResetPasswordForm({ isCheckingLink = false, tokenInvalid, ...form }: ResetPasswordFormProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  // Comes before tokenInvalid, so a link that is still being checked isn't shown as invalid.
  if (isCheckingLink) {
    return (
      <PasswordResetLayout>
        <p className={styles.muted} role="status">
          {t('resetPassword.checkingLink')}
        </p>
      </PasswordResetLayout>
    )
  }
  if (tokenInvalid) {
    return (
      <PasswordResetLayout>
        <AuthFormReplacement>
          <FormErrorMessage>{t('resetPassword.tokenInvalid')}</FormErrorMessage>
          <VantriButton onClick={() => navigate(AppRoute.FORGOT_PASSWORD)}>
            {t('resetPassword.requestNewLink')}
          </VantriButton>
          <BackToLoginLink />
        </AuthFormReplacement>
      </PasswordResetLayout>
    )
  }
  return (
    <PasswordResetLayout>
      <NewPasswordFields {...form} />
    </PasswordResetLayout>
  )
}

type NewPasswordFieldsProps = Omit<ResetPasswordFormProps, 'isCheckingLink' | 'tokenInvalid'>

function NewPasswordFields({ isSubmitting, generalError, fieldErrors, onSubmit }: NewPasswordFieldsProps) {
  const { t } = useTranslation()
  // Ties the list of rules to the password field through aria-describedby, so that screen readers
  // can read the rules with the field.
  const rulesId = useId()
  const [password, setPassword] = useState('')
  const [confirmation, setConfirmation] = useState('')
  const rules = checkNewPasswordRules(password, confirmation)
  // Takes in each flag of the result, so a rule added to checkNewPasswordRules blocks sending
  // without a change here. It needs an entry in lines as well, or the user won't see why the
  // button is disabled.
  const canSubmit = !isSubmitting && Object.values(rules).every(Boolean)
  const isTyped = password !== ''
  // isChecked decides whether a rule gets the met or unmet style; the ✓ or • appears either way.
  // With '123' typed and no confirmation, noWhitespace is styled as met and notNumeric as unmet,
  // while minLength and passwordsMatch stay neutral.
  const lines = [
    // A password that is too short isn't marked as an error, because the user may still be typing.
    { rule: 'minLength', isChecked: rules.minLength },
    { rule: 'noWhitespace', isChecked: isTyped },
    { rule: 'notNumeric', isChecked: isTyped },
    { rule: 'passwordsMatch', isChecked: confirmation !== '' },
  ] as const
  const toggleLabel = t('resetPassword.togglePasswordVisibility')
  // The submit handler tests canSubmit itself, so submitting by Enter sends nothing while a rule
  // is unmet or a request is running.
  return (
    <AuthForm onSubmit={() => canSubmit && onSubmit(password)}>
      {generalError && <FormErrorMessage>{generalError}</FormErrorMessage>}
      <PasswordInput
        id="password-input"
        name="new-password"
        autoComplete="new-password"
        direction="vertical"
        label={t('resetPassword.newPasswordLabel')}
        placeholder=""
        value={password}
        error={fieldErrors.length > 0}
        aria-describedby={rulesId}
        onChange={setPassword}
        toggleLabel={toggleLabel}
      />
      <PasswordInput
        id="confirm-password-input"
        name="confirm-password"
        autoComplete="new-password"
        direction="vertical"
        label={t('resetPassword.confirmPasswordLabel')}
        placeholder=""
        value={confirmation}
        onChange={setConfirmation}
        toggleLabel={toggleLabel}
      />
      {fieldErrors.map(error => (
        <FieldErrorMessage key={error}>{error}</FieldErrorMessage>
      ))}
      <ul id={rulesId} className={styles.rules}>
        {lines.map(({ rule, isChecked }) => (
          <li key={rule} className={classNames(isChecked && (rules[rule] ? styles.met : styles.unmet))}>
            {rules[rule] ? '✓' : '•'} {t(`resetPassword.validation.${rule}`)}
          </li>
        ))}
      </ul>
      <VantriButton type="submit" disabled={!canSubmit} isLoading={isSubmitting}>
        {t('resetPassword.submitButton')}
      </VantriButton>
      <BackToLoginLink />
    </AuthForm>
  )
}
