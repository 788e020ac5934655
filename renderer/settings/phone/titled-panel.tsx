/*
 * Wraps a section of the phone settings in a panel with a heading above its content; the id goes
 * to the panel, not to the heading.
 */
import type { ReactNode } from 'react'
import { SettingsPanel } from '@/ui/card/settings-layout'
import styles from './phone-settings.module.css'

interface TitledPanelProps {
  /** Links contain this id, as in `/settings/phone#caller-id`. */
  id: string
  title: string
  children: ReactNode
}

export function TitledPanel({ id, title, children }: TitledPanelProps) {
  return (
    <SettingsPanel id={id}>
      <h3 className={styles.title}>{title}</h3>
      {children}
    </SettingsPanel>
  )
}
