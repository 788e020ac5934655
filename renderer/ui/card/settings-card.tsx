import type { ReactNode } from 'react'
import type { IconComponent } from '../icons/icon-component'
import { classNames } from '../theme/class-names'
import styles from './settings-card.module.css'

export interface SettingsCardProps {
  label: ReactNode
  subLabel?: ReactNode
  icon?: IconComponent
  onClick?: () => void
  /** Stands at the right: a switch, a value. */
  controlContent?: ReactNode
  /** Stands under the label and turns the card red. */
  alertContent?: ReactNode
  disabled?: boolean
  labelId?: string
  subLabelId?: string
}

export function SettingsCard({
  label,
  subLabel,
  icon: Icon,
  onClick,
  controlContent,
  alertContent,
  disabled = false,
  labelId,
  subLabelId,
}: SettingsCardProps) {
  // Without a control of its own the card needs something that the keyboard can reach.
  const Label = controlContent || !onClick ? 'span' : 'button'
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: a wider target for the control inside, which has the keyboard
    <div
      className={classNames(styles.card, Boolean(alertContent) && styles.alert)}
      aria-disabled={disabled}
      onClick={disabled ? undefined : onClick}
    >
      <div className={styles.header}>
        {Icon && <Icon className={styles.icon} aria-hidden />}
        <div className={styles.texts}>
          <Label
            id={labelId}
            className={styles.label}
            {...(Label === 'button' && { type: 'button', disabled })}
          >
            {label}
          </Label>
          {subLabel && (
            <span id={subLabelId} className={styles.subLabel}>
              {subLabel}
            </span>
          )}
        </div>
        {controlContent}
      </div>
      {alertContent && <div className={classNames(Icon && styles.besideIcon)}>{alertContent}</div>}
    </div>
  )
}
