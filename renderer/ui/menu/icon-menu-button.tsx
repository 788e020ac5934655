import type { ReactNode } from 'react'
import { IconButton, type IconButtonVariant } from '../button/icon-button'
import type { IconComponent, IconProps } from '../icons/icon-component'
import { type CommonMenuButtonProps, useMenu } from './use-menu'

interface IconMenuButtonProps<Value> extends CommonMenuButtonProps<Value> {
  icon: IconComponent
  iconProps?: IconProps
  variant?: IconButtonVariant
  size?: 'xs' | 'sm' | 'md'
  tooltipText?: ReactNode
  ariaLabel?: string
  recordName?: string | undefined
  onButtonClick?: () => void
  /** Index of the item that is active when the menu opens. */
  selectedIndex?: number | undefined
}

/** An icon button that opens a menu. */
export function IconMenuButton<Value>({
  icon,
  onButtonClick,
  selectedIndex,
  items,
  onSelect,
  onMenuOpenChange,
  menuOptions,
  ...button
}: IconMenuButtonProps<Value>) {
  const { isOpen, trigger, menu } = useMenu({
    items,
    onSelect,
    onMenuOpenChange,
    // By default, a menu is as wide as its button, which is too narrow here.
    menuOptions: { width: 'max-content', ...menuOptions },
    initialFocusIndex: selectedIndex,
  })
  return (
    <>
      <IconButton
        {...button}
        {...trigger}
        actionIcon={icon}
        tooltipDisabled={isOpen}
        isActive={isOpen}
        onClick={event => {
          event.stopPropagation()
          onButtonClick?.()
          trigger.onClick()
        }}
      />
      {menu}
    </>
  )
}
