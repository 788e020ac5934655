import { useTranslation } from 'react-i18next'
import styles from './upload-progress.module.css'

/** The progress of an upload. `fraction` is between 0 and 1. */
export function UploadProgressBar({ fraction }: { fraction: number }) {
  const { t } = useTranslation()
  return (
    <progress
      className={styles.progress}
      aria-label={t('musicOnHold.audioTracks.uploading')}
      value={fraction}
    />
  )
}
