import { useTranslation } from 'react-i18next'
import { useTimeInStatus } from '@/telephony/agent-queue/use-call-queue'
import styles from './away-status-panel.module.css'

/** In place of the phone while the user is at lunch: `label` is the status. */
export function AwayStatusPanel({ label }: { label: string }) {
  const { t } = useTranslation()
  return (
    <div className={styles.page}>
      <div className={styles.panel}>
        <p className={styles.time}>{useTimeInStatus()}</p>
        <p>{t('webPhoneExtras.awayWithLabel', { label })}</p>
      </div>
    </div>
  )
}
