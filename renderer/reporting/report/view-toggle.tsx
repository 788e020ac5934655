import { useTranslation } from 'react-i18next'
import { ButtonVariant, ReportingButton } from '@/ui/button/vantri-button'
import styles from './view-toggle.module.css'

const VIEWS = ['chart', 'table'] as const
export type ReportView = (typeof VIEWS)[number]

interface ReportViewToggleProps {
  view: ReportView
  onChange: (view: ReportView) => void
}

export function ReportViewToggle({ view, onChange }: ReportViewToggleProps) {
  const { t } = useTranslation()
  return (
    <div className={styles.toggle}>
      {VIEWS.map(option => (
        <ReportingButton
          key={option}
          size="sm"
          variant={option === view ? ButtonVariant.Default_200 : ButtonVariant.Default_100}
          aria-pressed={option === view}
          onClick={() => onChange(option)}
        >
          {t(`inboundAnswerRate.viewToggle.${option}`)}
        </ReportingButton>
      ))}
    </div>
  )
}
