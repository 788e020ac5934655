import type { IconComponent } from '@/ui/icons/icon-component'
import styles from './web-phone-tab-button.module.css'

interface WebPhoneTabButtonProps {
  isActive: boolean
  onClick: () => void
  text: string
  leftIcon?: IconComponent
  rightIcon?: IconComponent
}

/** One of a row of which one is on. */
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
