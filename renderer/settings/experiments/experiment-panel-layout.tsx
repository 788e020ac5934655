import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { CountBadge, CountBadgeVariant } from '@/ui/badge/count-badge'
import { SettingsPanel } from '@/ui/card/settings-layout'
import styles from './experiments.module.css'

interface ExperimentPanelLayoutProps {
  title: string
  children: ReactNode
}

export function ExperimentPanelLayout({ title, children }: ExperimentPanelLayoutProps) {
  const { t } = useTranslation()
  return (
    <SettingsPanel className={styles.panel}>
      <h3 className={styles.title}>
        {title} <CountBadge count={t('experimentsState.badge.beta')} variant={CountBadgeVariant.Beta} />
      </h3>
      {children}
    </SettingsPanel>
  )
}
