/*
 * Draws the head of a tile's popover with its icon, title and room number, and a button for
 * clearing the entries if a handler is given.
 */
import { useTranslation } from 'react-i18next'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import type { IconComponent } from '@/ui/icons/icon-component'
import styles from './popover-header.module.css'

interface PopoverHeaderProps {
  icon: IconComponent
  title: string
  /** The room number. */
  room: string
  clearLabel: string
  /**
   * Shows the button as loading while the entries are being cleared. It has no effect without
   * `onClear`.
   */
  isClearing: boolean
  /** Missing if there is nothing to clear, or the user has no permission. */
  onClear: (() => void) | undefined
}

/**
 * The icon is renamed with a capital letter because JSX treats lowercase tags as HTML elements.
 */
export function RoomPopoverHeader({
  icon: Icon,
  title,
  room,
  clearLabel,
  isClearing,
  onClear,
}: PopoverHeaderProps) {
  const { t } = useTranslation()
  return (
    <header className={styles.header}>
      <Icon width={18} height={18} aria-hidden />
      <h3>{title}</h3>
      <span className={styles.room}>{room || t('hotels.common.placeholder')}</span>
      {onClear && (
        <VantriButton
          variant={ButtonVariant.Destructive_100}
          size="sm"
          className={styles.clear}
          isLoading={isClearing}
          onClick={onClear}
        >
          {clearLabel}
        </VantriButton>
      )}
    </header>
  )
}
