import { type ReactNode, useState } from 'react'
import { Tooltip } from '../button/tooltip'
import { VantriButton, type VantriButtonProps } from '../button/vantri-button'
import { type CommonMenuButtonProps, useMenu } from './use-menu'

interface MenuButtonProps<Value>
  extends CommonMenuButtonProps<Value>,
    Pick<
      VantriButtonProps,
      'variant' | 'size' | 'leftIcon' | 'rightIcon' | 'appearance' | 'disabled' | 'isLoading' | 'aria-label'
    > {
  /** The text of the button, unless the selected item has a `buttonLabel`. */
  label?: ReactNode
  placeholder?: ReactNode
  tooltipLabel?: ReactNode
  vantriButtonOptions?: Pick<VantriButtonProps, 'leftIconProps' | 'rightIconProps'>
  onButtonClick?: () => void
  /** Shown above the items. */
  header?: ReactNode
  /** Index of the selected item. Without it, the button stores the selection itself. */
  selectedIndex?: number | undefined
}

/** A button that opens a menu of actions or options. */
export function MenuButton<Value>({
  label,
  placeholder,
  tooltipLabel,
  vantriButtonOptions = {},
  onButtonClick,
  selectedIndex,
  items,
  onSelect,
  onMenuOpenChange,
  menuOptions,
  header,
  ...button
}: MenuButtonProps<Value>) {
  const [lastIndex, setLastIndex] = useState(0)
  const currentIndex = selectedIndex ?? lastIndex
  const { isOpen, trigger, menu } = useMenu({
    items,
    onMenuOpenChange,
    menuOptions,
    header,
    initialFocusIndex: currentIndex,
    onSelect: (value, index) => {
      setLastIndex(index)
      onSelect?.(value, index)
    },
  })
  const { leftIconProps, rightIconProps } = vantriButtonOptions
  return (
    <>
      <Tooltip content={tooltipLabel} disabled={isOpen}>
        <VantriButton
          {...button}
          {...vantriButtonOptions}
          {...trigger}
          iconStrokeWidth={leftIconProps?.strokeWidth ?? rightIconProps?.strokeWidth ?? 2}
          onClick={() => {
            trigger.onClick()
            onButtonClick?.()
          }}
        >
          {items[currentIndex]?.buttonLabel ?? label ?? placeholder}
        </VantriButton>
      </Tooltip>
      {menu}
    </>
  )
}

/** A `MenuButton` in the style of the reporting dashboards. */
export function ReportingDropdownButton<Value>(props: MenuButtonProps<Value>) {
  return <MenuButton {...props} appearance="report" />
}
