import { ExternalLink, Info, TriangleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { openInNewTab } from '@/core/page/new-tab'
import type { LoginRejection } from '@/core/service/auth'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { AlertBanner } from '@/ui/text/alert-banner'
import { AuthFormReplacement } from '../sign-in-frame/auth-form'
import { getLoginNoticeActionUrl } from './login-error'

interface LoginNoticeProps {
  message: LoginRejection
  onBackToLogin: () => void
}

/** Replaces the form with what the user must do before signing in, such as changing the password. */
export function LoginNotice({ message: notice, onBackToLogin }: LoginNoticeProps) {
  const { t } = useTranslation()
  const link = getLoginNoticeActionUrl(notice)
  const isInfo = notice.level === 'info'
  return (
    <AuthFormReplacement>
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
    </AuthFormReplacement>
  )
}
