import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { VantriButton } from '@/ui/button/vantri-button'
import { Input } from '@/ui/fields/input'
import type { SecureFaxPasswordError } from './secure-fax'
import styles from './secure-fax-page.module.css'

const INPUT_ID = 'secure-fax-password'
const REFUSAL_ID = 'secure-fax-refusal'

interface PasswordFormProps {
  refusal: SecureFaxPasswordError | undefined
  isSubmitting: boolean
  onSubmit: (password: string) => void
}

export function SecureFaxPasswordForm({ refusal, isSubmitting, onSubmit }: PasswordFormProps) {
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
        error={refusal !== undefined}
        aria-describedby={refusal && REFUSAL_ID}
        onChange={setPassword}
      />
      {refusal && (
        <div id={REFUSAL_ID} role="alert">
          <p className={styles.error}>{t(`secureFaxPage.errors.${refusal.code}`)}</p>
          {refusal.attemptsRemaining !== undefined && (
            <p>{t('secureFaxPage.errors.attemptsRemaining', { count: refusal.attemptsRemaining })}</p>
          )}
          {refusal.message && <p>{refusal.message}</p>}
        </div>
      )}
      <VantriButton type="submit" isLoading={isSubmitting}>
        {t(isSubmitting ? 'secureFaxPage.password.submittingButton' : 'secureFaxPage.password.submitButton')}
      </VantriButton>
    </form>
  )
}
