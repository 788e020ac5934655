import { Check } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSearchParams } from 'react-router'
import { announce } from '@/core/announcements/announcer'
import { AlertBanner } from '@/ui/text/alert-banner'
import styles from './password-reset-success-toast.module.css'

const PARAMETER = 'passwordReset'
const DURATION_MS = 2000

/**
 * Shows that the password was reset if the address contains `passwordReset=1`. Removes that parameter, so that a reload
 * doesn't show the message again.
 */
export function PasswordResetSuccessToast() {
  const { t } = useTranslation()
  const [search, setSearch] = useSearchParams()
  const [isShown, setIsShown] = useState(search.get(PARAMETER) === '1')
  const showOnce = useEffectEvent(() => {
    announce(t('login.passwordResetSuccess'))
    search.delete(PARAMETER)
    setSearch(search, { replace: true })
  })
  useEffect(() => {
    if (!isShown) return
    showOnce()
    const timer = setTimeout(() => setIsShown(false), DURATION_MS)
    return () => clearTimeout(timer)
  }, [isShown])
  return (
    isShown && (
      <AlertBanner type="success" icon={<Check size={20} aria-hidden />} className={styles.toast}>
        {t('login.passwordResetSuccess')}
      </AlertBanner>
    )
  )
}
