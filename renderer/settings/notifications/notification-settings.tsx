import { Bell, CircleAlert } from 'lucide-react'
import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useFocusAfterChange } from '@/core/keyboard/focus-after-change'
import { useNotifications } from '@/core/notifications/notifications'
import { isDesktopApp } from '@/core/platform/platform'
import { TextButton } from '@/ui/button/text-button'
import { SettingsPageBody } from '@/ui/card/settings-layout'
import { AlertBanner } from '@/ui/text/alert-banner'
import { CallPop } from './call-pop'
import styles from './notification-settings.module.css'
import { NotificationSoundSettings } from './sounds'

export function NotificationSettings() {
  const { t } = useTranslation()
  const { permission, requestPermission } = useNotifications()
  const isApp = isDesktopApp()
  const page = useRef<HTMLDivElement>(null)
  useFocusAfterChange(page, permission)
  return (
    <SettingsPageBody ref={page} title={t('baseSettings.notifications')}>
      {!isApp && permission === 'default' && (
        <AlertBanner className={styles.alert} type="primary" icon={<Bell size={20} aria-hidden />}>
          {`${t('notificationsBanner.prompt')} `}
          <TextButton
            textButtonProps={{ className: styles.enable }}
            onLinkClick={() => void requestPermission()}
          >
            {t('notificationsBanner.enable')}
          </TextButton>
        </AlertBanner>
      )}
      {!isApp && permission === 'denied' && (
        <AlertBanner className={styles.alert} icon={<CircleAlert size={20} aria-hidden />}>
          {t('notificationSettings.alertMessage')}
        </AlertBanner>
      )}
      <NotificationSoundSettings />
      {isApp && <CallPop />}
    </SettingsPageBody>
  )
}
