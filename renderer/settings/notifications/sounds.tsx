import { useTranslation } from 'react-i18next'
import { useNotifications } from '@/core/notifications/notifications'
import { deployment } from '@/core/platform/deployment'
import { isDesktopApp } from '@/core/platform/platform'
import { changeAppSettings, useAppSetting } from '@/core/settings/stored-settings'
import { SettingsCard } from '@/ui/card/settings-card'
import { SettingsPanel } from '@/ui/card/settings-layout'
import { SettingsToggleCard } from '@/ui/card/settings-toggle-card'
import styles from './notification-settings.module.css'

export function NotificationSoundSettings() {
  const { t } = useTranslation()
  const { hasGranted, sendSampleNotification } = useNotifications()
  const hasNewTextSound = useAppSetting(settings => settings.notifications.hasNewTextSound)
  const isApp = isDesktopApp()
  return (
    <SettingsPanel id="sounds" className={styles.panel}>
      {!isApp && <h3>{t('notificationSettings.browserNotifications')}</h3>}
      <SettingsToggleCard
        label={t('notificationSettings.playSoundForNewTexts')}
        isChecked={hasNewTextSound}
        disabled={!isApp && !hasGranted}
        onClick={() => changeAppSettings('notifications', { hasNewTextSound: !hasNewTextSound })}
      />
      {!isApp && hasGranted && (
        <SettingsCard
          label={t('notificationSettings.testNotification')}
          onClick={() => void sendSampleNotification()}
        />
      )}
      <p className={styles.note}>{t('notificationSettings.volumeControl')}</p>
      {!isApp && (
        <>
          <h3>{t('notificationSettings.help')}</h3>
          <p>
            <a
              className={styles.link}
              href={deployment.links.notificationHelp}
              target="_blank"
              rel="noopener noreferrer"
            >
              {t('notificationSettings.helpLinkText')}
            </a>{' '}
            {t('notificationSettings.onGoogleChrome')}
          </p>
        </>
      )}
    </SettingsPanel>
  )
}
