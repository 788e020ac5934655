import { Switch } from '../form/switch'
import { classNames } from '../theme/class-names'
import styles from './settings-switch.module.css'

interface SettingsSwitchProps {
  isChecked: boolean
  onClick: () => void
  disabled?: boolean
  labelId: string
  descriptionId?: string | undefined
  isInHeader?: boolean
}

/** The switch of a card that can itself be clicked: a click on the switch is not a click on the card as well. */
export function SettingsSwitch({
  isChecked,
  onClick,
  disabled = false,
  labelId,
  descriptionId,
  isInHeader,
}: SettingsSwitchProps) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: it only keeps clicks from the card
    <div
      className={classNames(styles.slot, isInHeader && styles.inHeader)}
      onClick={event => event.stopPropagation()}
    >
      <Switch
        checked={isChecked}
        disabled={disabled}
        onCheckedChange={onClick}
        aria-labelledby={labelId}
        aria-describedby={descriptionId}
      />
    </div>
  )
}
