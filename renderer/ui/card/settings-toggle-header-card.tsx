import { type ReactNode, useId } from 'react'
import type { IconComponent } from '../icons/icon-component'
import { CardSwitch } from './card-switch'
import { SettingsCardHeader, SettingsCardRow } from './settings-layout'
import styles from './settings-toggle-header-card.module.css'

interface SettingsToggleHeaderCardProps {
  label: ReactNode
  icon?: IconComponent
  isChecked: boolean
  onClick: () => void
  toggleOnContent?: ReactNode
  toggleOffContent?: ReactNode
}

/** A card with a switch, and below it the content for the switch's state. */
export function SettingsToggleHeaderCard({
  label,
  icon: Icon,
  isChecked,
  onClick,
  toggleOnContent,
  toggleOffContent,
}: SettingsToggleHeaderCardProps) {
  const labelId = useId()
  const content = isChecked ? toggleOnContent : toggleOffContent
  return (
    <div className={styles.card}>
      <SettingsCardHeader roundBottomCorners onClick={onClick}>
        <span className={styles.name}>
          {Icon && <Icon className={styles.icon} aria-hidden />}
          <span id={labelId}>{label}</span>
        </span>
        <CardSwitch isInHeader {...{ isChecked, onClick, labelId }} />
      </SettingsCardHeader>
      {content && <SettingsCardRow>{content}</SettingsCardRow>}
    </div>
  )
}
