import { CircleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useNotifications } from '@/core/notifications/notifications'
import { isDesktopApp } from '@/core/platform/platform'
import { SettingsPageBody } from '@/ui/card/settings-layout'
import { AlertBanner } from '@/ui/text/alert-banner'
import { CallPop } from './call-pop'
import styles from './notification-settings.module.css'
import { NotificationSoundSettings } from './sounds'

export function NotificationSettings() {
  const { t } = useTranslation()
  const { hasGranted } = useNotifications()
  const isApp = isDesktopApp()
  return (
    <SettingsPageBody title={t('baseSettings.notifications')}>
      {!isApp && !hasGranted && (
        <AlertBanner className={styles.alert} icon={<CircleAlert size={20} aria-hidden />}>
          {t('notificationSettings.alertMessage')}
        </AlertBanner>
      )}
      <NotificationSoundSettings />
      {isApp && <CallPop />}
    </SettingsPageBody>
  )
}
