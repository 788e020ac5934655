import { useTranslation } from 'react-i18next'
import styles from './upload-progress.module.css'

/** How much of a file has left, of 1. A large one takes minutes over an ordinary line. */
export function UploadProgress({ part }: { part: number }) {
  const { t } = useTranslation()
  return (
    <progress className={styles.progress} aria-label={t('musicOnHold.audioTracks.uploading')} value={part} />
  )
}
