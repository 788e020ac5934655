import type { ComponentProps, ReactNode } from 'react'
import { useTooltip } from '@/ui/button/use-tooltip'
import type { IconComponent } from '@/ui/icons/icon-component'
import { classNames } from '@/ui/theme/class-names'
import styles from './nav-button.module.css'

interface NavButtonProps extends ComponentProps<'button'> {
  icon: IconComponent
  title: string
  /** Shows only the icon. The title becomes the button's accessible name and its tooltip. */
  isCollapsed: boolean
  isSelected?: boolean
  /** Rendered on the corner of the icon. */
  iconBadge?: ReactNode
  hasTooltip?: boolean
}

/** The button in each row of the navigation. */
export function NavButton({
  icon: Icon,
  title,
  isCollapsed,
  isSelected = false,
  iconBadge,
  hasTooltip = isCollapsed,
  className,
  children,
  ...attributes
}: NavButtonProps) {
  const { trigger, bubble } = useTooltip(attributes, {
    content: title,
    disabled: !hasTooltip,
    isDescription: false,
    placement: 'right',
  })
  return (
    <>
      <button
        type="button"
        aria-label={isCollapsed ? title : undefined}
        {...trigger}
        className={classNames(styles.button, isCollapsed && styles.collapsed, className)}
        data-selected={isSelected || undefined}
      >
        <span className={styles.icon}>
          <Icon aria-hidden />
          {iconBadge}
        </span>
        {!isCollapsed && <span className={styles.title}>{title}</span>}
        {children}
      </button>
      {bubble}
    </>
  )
}
