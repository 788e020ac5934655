import { Switch } from '@/ui/fields/switch'
import { classNames } from '../theme/class-names'
import styles from './card-switch.module.css'

interface CardSwitchProps {
  isChecked: boolean
  onClick: () => void
  disabled?: boolean
  labelId: string
  descriptionId?: string | undefined
  isInHeader?: boolean
}

/** The switch of a clickable card. Its clicks don't reach the card, which would toggle the switch back. */
export function CardSwitch({
  isChecked,
  onClick,
  disabled = false,
  labelId,
  descriptionId,
  isInHeader,
}: CardSwitchProps) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: only stops the propagation of clicks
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
