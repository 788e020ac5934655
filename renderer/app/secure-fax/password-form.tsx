import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { VantriButton } from '@/ui/button/vantri-button'
import { Input } from '@/ui/fields/input'
import type { SecureFaxPasswordFailure } from './secure-fax'
import styles from './secure-fax-page.module.css'

const INPUT_ID = 'secure-fax-password'
const ERROR_ID = 'secure-fax-error'

interface PasswordFormProps {
  passwordError: SecureFaxPasswordFailure | undefined
  isSubmitting: boolean
  onSubmit: (password: string) => void
}

export function SecureFaxPasswordForm({ passwordError, isSubmitting, onSubmit }: PasswordFormProps) {
  const { t } = useTranslation()
  const input = useRef<HTMLInputElement>(null)
  const [password, setPassword] = useState('')
  useEffect(() => input.current?.focus(), [])
  return (
    <form
      className={styles.form}
      noValidate
      onSubmit={event => {
        event.preventDefault()
        if (!isSubmitting) onSubmit(password)
      }}
    >
      <Input
        ref={input}
        id={INPUT_ID}
        type="password"
        autoComplete="current-password"
        direction="vertical"
        label={t('secureFaxPage.password.label')}
        placeholder={t('secureFaxPage.password.placeholder')}
        value={password}
        error={passwordError !== undefined}
        aria-describedby={passwordError && ERROR_ID}
        onChange={setPassword}
      />
      {passwordError && (
        <div id={ERROR_ID} role="alert">
          <p className={styles.error}>{t(`secureFaxPage.errors.${passwordError.code}`)}</p>
          {passwordError.attemptsRemaining !== undefined && (
            <p>{t('secureFaxPage.errors.attemptsRemaining', { count: passwordError.attemptsRemaining })}</p>
          )}
          {passwordError.message && <p>{passwordError.message}</p>}
        </div>
      )}
      <VantriButton type="submit" isLoading={isSubmitting}>
        {t(isSubmitting ? 'secureFaxPage.password.submittingButton' : 'secureFaxPage.password.submitButton')}
      </VantriButton>
    </form>
  )
}
