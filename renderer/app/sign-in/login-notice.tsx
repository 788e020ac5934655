import { ExternalLink, Info, TriangleAlert } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { openInNewTab } from '@/core/page/new-tab'
import type { LoginRefusal } from '@/core/service/auth'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { AlertBanner } from '@/ui/text/alert-banner'
import { findNoticeLink } from './login-problem'
import styles from './login-prompt.module.css'

interface LoginNoticeProps {
  message: LoginRefusal
  onBackToLogin: () => void
}

/** What the service wants done before it lets the user in; it takes the place of the form. */
export function LoginNotice({ message: notice, onBackToLogin }: LoginNoticeProps) {
  const { t } = useTranslation()
  const element = useRef<HTMLDivElement>(null)
  // The form is gone, and with it the field that had the focus.
  useEffect(() => element.current?.focus(), [])

  const link = findNoticeLink(notice)
  const isInfo = notice.level === 'info'
  return (
    <div ref={element} className={styles.notice} role="status" aria-live="polite" tabIndex={-1}>
      <AlertBanner
        type={isInfo ? 'primary' : 'warning'}
        icon={isInfo ? <Info size={20} aria-hidden /> : <TriangleAlert size={20} aria-hidden />}
      >
        {notice.message}
      </AlertBanner>
      {link && (
        <VantriButton rightIcon={ExternalLink} onClick={() => openInNewTab(link)}>
          {notice.action_label || t('loginPrompt.openSupportForm', 'Open support form')}
        </VantriButton>
      )}
      <VantriButton variant={ButtonVariant.Default_200} onClick={onBackToLogin}>
        {t('loginPrompt.backToLogin', 'Back to login')}
      </VantriButton>
    </div>
  )
}
