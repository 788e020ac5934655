import { useTranslation } from 'react-i18next'
import { createDateFormatter } from '@/core/formats/date-formatter'
import type { UnlockedSecureFax } from './secure-fax'
import styles from './secure-fax-page.module.css'

export function SecureFaxDetails({ fax }: { fax: UnlockedSecureFax }) {
  const { t, i18n } = useTranslation()
  const details = [
    [t('secureFaxPage.download.fromLabel'), fax.fromNumber],
    [t('secureFaxPage.download.toLabel'), fax.toNumber],
    [t('secureFaxPage.download.receivedLabel'), formatReceivedAt(fax.receivedAt, i18n.language)],
    [t('secureFaxPage.download.downloadsRemainingLabel'), fax.downloadsRemaining],
  ]
  return (
    <dl className={styles.details}>
      {details.map(([label, value]) => (
        <div key={label}>
          <dt>{label}:</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  )
}

const DATE_OPTIONS = {
  year: 'numeric',
  month: 'numeric',
  day: 'numeric',
  hour: 'numeric',
  minute: 'numeric',
  second: 'numeric',
} as const

/** Formats the date in the user's language. Returns an invalid date unchanged. */
function formatReceivedAt(text: string, language: string): string {
  const instant = new Date(text)
  return Number.isNaN(instant.getTime()) ? text : createDateFormatter(language, DATE_OPTIONS).format(instant)
}
