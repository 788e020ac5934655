import { useTranslation } from 'react-i18next'
import { ButtonVariant, ReportingButton } from '@/ui/button/vantri-button'
import styles from './view-toggle.module.css'

const VIEWS = ['chart', 'table'] as const
export type ReportView = (typeof VIEWS)[number]

interface ViewToggleProps {
  view: ReportView
  onChange: (view: ReportView) => void
}

export function ReportViewToggle({ view, onChange }: ViewToggleProps) {
  const { t } = useTranslation()
  return (
    <div className={styles.toggle}>
      {VIEWS.map(choice => (
        <ReportingButton
          key={choice}
          size="sm"
          variant={choice === view ? ButtonVariant.Default_200 : ButtonVariant.Default_100}
          aria-pressed={choice === view}
          onClick={() => onChange(choice)}
        >
          {t(`inboundAnswerRate.viewToggle.${choice}`)}
        </ReportingButton>
      ))}
    </div>
  )
}
