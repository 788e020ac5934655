import { useId } from 'react'
import { CardSwitch } from './card-switch'
import { SettingsCard, type SettingsCardProps } from './settings-card'
import styles from './settings-toggle-card.module.css'

interface SettingsToggleCardProps
  extends Omit<SettingsCardProps, 'controlContent' | 'alertContent' | 'labelId' | 'subLabelId'> {
  isChecked: boolean
  onClick: () => void
  alertMessage?: string | undefined
  onAlertRetry?: () => void
  retryLabel?: string
}

export function SettingsToggleCard({
  isChecked,
  onClick,
  disabled = false,
  alertMessage,
  onAlertRetry,
  retryLabel,
  ...card
}: SettingsToggleCardProps) {
  const labelId = useId()
  const subLabelId = useId()
  const descriptionId = card.subLabel ? subLabelId : undefined
  return (
    <SettingsCard
      {...card}
      {...{ onClick, disabled, labelId, subLabelId }}
      controlContent={<CardSwitch {...{ isChecked, onClick, disabled, labelId, descriptionId }} />}
      alertContent={
        alertMessage && (
          <div className={styles.alert}>
            <span role="alert">{alertMessage}</span>
            {onAlertRetry && (
              <button
                type="button"
                className={styles.retry}
                onClick={event => {
                  event.stopPropagation()
                  onAlertRetry()
                }}
              >
                {retryLabel}
              </button>
            )}
          </div>
        )
      }
    />
  )
}
