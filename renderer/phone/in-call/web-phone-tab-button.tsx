import type { IconComponent } from '@/ui/icons/icon-component'
import styles from './web-phone-tab-button.module.css'

interface WebPhoneTabButtonProps {
  isActive: boolean
  onClick: () => void
  text: string
  leftIcon?: IconComponent
  rightIcon?: IconComponent
}

/** A button in a group of which one is selected. */
export function WebPhoneTabButton({
  isActive,
  onClick,
  text,
  leftIcon: LeftIcon,
  rightIcon: RightIcon,
}: WebPhoneTabButtonProps) {
  return (
    <button type="button" className={styles.tab} aria-pressed={isActive} onClick={onClick}>
      {LeftIcon && <LeftIcon width={16} height={16} aria-hidden />}
      {text}
      {RightIcon && <RightIcon width={16} height={16} aria-hidden />}
    </button>
  )
}
