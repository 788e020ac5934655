import { useTranslation } from 'react-i18next'
import { FileSizeLimit, formatFileSize } from '@/core/formats/files'
import styles from './size-gauge.module.css'

const LIMIT = FileSizeLimit.MAX_FAX
const NEARLY_FULL = 0.8

/** Shows how much of the size limit of a fax is used. */
export function FaxSizeGauge({ total }: { total: number }) {
  const { t } = useTranslation()
  const share = Math.min(1, total / LIMIT)
  const level = share >= 1 ? 'full' : share >= NEARLY_FULL ? 'high' : 'low'
  const sizes = { totalSize: formatFileSize(total), sizeLimit: formatFileSize(LIMIT) }
  return (
    <div className={styles.gauge} data-level={level}>
      <div className={styles.bar}>
        <div style={{ width: `${share * 100}%` }} />
      </div>
      <p>
        <span>{t('sizeGauge.totalSize', sizes)}</span>
        {total > LIMIT && (
          <strong role="status">
            {t('sizeGauge.exceededSize', { exceededSize: formatFileSize(total - LIMIT) })}
          </strong>
        )}
      </p>
    </div>
  )
}
