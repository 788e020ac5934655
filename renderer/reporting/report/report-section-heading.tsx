import { useTranslation } from 'react-i18next'
import styles from './report-section-heading.module.css'

interface ReportSectionHeadingProps {
  title: string
  shown?: { count: number; total: number } | false
}

export function ReportSectionHeading({ title, shown }: ReportSectionHeadingProps) {
  const { t } = useTranslation()
  return (
    <header className={styles.heading}>
      <h3>{title}</h3>
      {shown && (
        <p role="status">
          {t('numberComparisonDashboard.showingCount', {
            displayed: shown.count.toLocaleString(),
            total: shown.total.toLocaleString(),
          })}
        </p>
      )}
    </header>
  )
}
