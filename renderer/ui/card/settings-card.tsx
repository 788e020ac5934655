import type { ReactNode } from 'react'
import type { IconComponent } from '../icons/icon-component'
import { classNames } from '../theme/class-names'
import styles from './settings-card.module.css'

export interface SettingsCardProps {
  label: ReactNode
  subLabel?: ReactNode
  icon?: IconComponent
  onClick?: () => void
  /** Shown on the right, for example a switch or a value. */
  controlContent?: ReactNode
  /** Shown below the label. It also turns the card red. */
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
  // The label of a clickable card without a control is a button, so that keyboard users can activate the card.
  const Label = controlContent || !onClick ? 'span' : 'button'
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: only enlarges the click target of the control inside, which handles the keyboard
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
