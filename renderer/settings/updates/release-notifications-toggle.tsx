import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { SharedAnalyticsEvent } from '@/core/analytics/shared-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { TextButton } from '@/ui/button/text-button'
import { SettingsCard } from '@/ui/card/settings-card'
import { SettingsToggleCard } from '@/ui/card/settings-toggle-card'
import { Spinner } from '@/ui/placeholder/spinner'
import { ExampleReleaseEmailDialog } from './example-email'
import { useReleaseEmailSubscription } from './release-subscription'
import styles from './update-settings.module.css'

export function ReleaseNotificationsToggle() {
  const { t } = useTranslation()
  const [isPreviewOpen, setIsPreviewOpen] = useState(false)
  const subscription = useReleaseEmailSubscription()
  const { email, isReady, isKnown, isSubscribed, hasLoadFailed, hasChangeFailed } = subscription
  const label = t('updateSettings.releaseNotifications.toggleLabel')
  const toggle = () => {
    telemetry.track(AnalyticsNamespace.SHARED, SharedAnalyticsEvent.ReleaseNotificationsToggled, {
      subscribed: !isSubscribed,
    })
    subscription.setSubscribed(!isSubscribed)
  }
  return (
    <>
      <p className={styles.recipient}>
        {email
          ? t('updateSettings.releaseNotifications.recipientWithEmail', { email })
          : t('updateSettings.releaseNotifications.recipient')}
      </p>
      {isReady && !isKnown && !hasLoadFailed ? (
        <SettingsCard label={label} controlContent={<Spinner size="sm" />} />
      ) : (
        <SettingsToggleCard
          label={label}
          isChecked={isSubscribed}
          disabled={!isReady || !isKnown || subscription.isBusy}
          onClick={toggle}
          {...(hasLoadFailed
            ? {
                alertMessage: t('updateSettings.releaseNotifications.loadError'),
                retryLabel: t('updateSettings.releaseNotifications.retry'),
                onAlertRetry: subscription.retryLoading,
              }
            : hasChangeFailed && { alertMessage: t('updateSettings.releaseNotifications.error') })}
        />
      )}
      {subscription.wasUnsubscribed && (
        <p className={styles.note}>{t('updateSettings.releaseNotifications.resubscribeNote')}</p>
      )}
      <TextButton onLinkClick={() => setIsPreviewOpen(true)}>
        {t('updateSettings.releaseNotifications.previewButton')}
      </TextButton>
      <ExampleReleaseEmailDialog isOpen={isPreviewOpen} onClose={() => setIsPreviewOpen(false)} />
    </>
  )
}
