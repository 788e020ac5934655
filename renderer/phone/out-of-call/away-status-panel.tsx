import { useAtomValue } from 'jotai'
import { useTranslation } from 'react-i18next'
import { isAgentModeAtom } from '@/core/settings/agent-mode'
import { changeOwnAgentStatus } from '@/people/agent-queue/own-status'
import { QueueStatus } from '@/telephony/agent-queue/queue-status'
import { useTimeInAgentStatus } from '@/telephony/agent-queue/use-call-queue'
import { VantriButton } from '@/ui/button/vantri-button'
import styles from './away-status-panel.module.css'

/** Replaces the phone while the user is away. `label` is the name of the status. */
export function AwayStatusPanel({ label }: { label: string }) {
  const { t } = useTranslation()
  const isAgentMode = useAtomValue(isAgentModeAtom)
  return (
    <div className={styles.page}>
      <div className={styles.panel}>
        <Clock />
        <p>{t('webPhoneExtras.awayWithLabel', { label })}</p>
        {!isAgentMode && (
          // A supervisor can set any user's status to "away", but only agents have a banner in which they can change
          // it back.
          <VantriButton
            className={styles.back}
            onClick={event => {
              event.currentTarget.closest('main')?.focus()
              void changeOwnAgentStatus(QueueStatus.Offline)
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
  return <p className={styles.time}>{useTimeInAgentStatus()}</p>
}
