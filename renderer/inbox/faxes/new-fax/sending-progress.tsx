import { useTranslation } from 'react-i18next'
import styles from './sending-progress.module.css'

/** Shows an indeterminate bar until the progress is known. */
export function FaxProgressBar({ progress }: { progress: number }) {
  const { t } = useTranslation()
  return (
    <div className={styles.progress} role="status">
      <progress
        {...(progress > 0 && { value: progress })}
        aria-label={t('newFaxModal.loadingView.sendingFax')}
      />
      <p>{t('newFaxModal.loadingView.sendingFax')}</p>
    </div>
  )
}
