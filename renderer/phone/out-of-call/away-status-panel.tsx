import { useTranslation } from 'react-i18next'
import { useAppSetting } from '@/core/settings/stored-settings'
import { changeOwnStatus } from '@/people/agent-queue/own-status'
import { QueueStatus } from '@/telephony/agent-queue/queue-status'
import { useTimeInStatus } from '@/telephony/agent-queue/use-call-queue'
import { VantriButton } from '@/ui/button/vantri-button'
import styles from './away-status-panel.module.css'

/** In place of the phone while the user is at lunch: `label` is the status. */
export function AwayStatusPanel({ label }: { label: string }) {
  const { t } = useTranslation()
  const isAgentMode = useAppSetting(settings => settings.callCenter.isEnabled)
  return (
    <div className={styles.page}>
      <div className={styles.panel}>
        <Clock />
        <p>{t('webPhoneExtras.awayWithLabel', { label })}</p>
        {!isAgentMode && (
          // A supervisor may send anybody to lunch, but only agents have a way back in the banner.
          <VantriButton
            className={styles.back}
            onClick={event => {
              event.currentTarget.closest('main')?.focus()
              void changeOwnStatus(QueueStatus.Offline)
            }}
          >
            {t('queueStatusMenu.goOffline')}
          </VantriButton>
        )}
      </div>
    </div>
  )
}

function Clock() {
  return <p className={styles.time}>{useTimeInStatus()}</p>
}
