import { type KeyboardEvent, type ReactNode, useId, useRef, useState } from 'react'
import {
  AnchoredMenu,
  type MenuItemDefinition,
  type MenuLayoutOptions,
  type MenuSearchOptions,
} from './anchored-menu'

export interface CommonMenuButtonProps<Value> {
  items: readonly MenuItemDefinition<Value>[]
  onSelect?: ((value: Value, index: number) => void) | undefined
  /** Called before the menu opens or closes. The menu doesn't open if this returns `false`. */
  onMenuOpenChange?: ((isOpen: boolean) => unknown) | undefined
  menuOptions?: MenuLayoutOptions | undefined
}

interface UseMenuOptions<Value> extends Omit<CommonMenuButtonProps<Value>, 'items'> {
  /** A function is only called while the menu is open. This saves time if each row of a table has a long menu. */
  items: readonly MenuItemDefinition<Value>[] | (() => readonly MenuItemDefinition<Value>[])
  /** Index of the item that is active when the menu opens. */
  initialFocusIndex?: number | undefined
  isSelected?: ((value: Value) => boolean) | undefined
  /** Several values can be selected, so the menu stays open. */
  isMultiple?: boolean
  search?: MenuSearchOptions | undefined
  header?: ReactNode
  headerWrapperVariant?: 'divided'
  onScrollEndReached?: (() => void) | undefined
  triggerId?: string | undefined
}

/**
 * Returns `trigger`, the props of the button that opens a menu, and `menu`, which must be rendered beside the button.
 * The menu is only mounted while it is open.
 */
export function useMenu<Value>({
  onSelect,
  onMenuOpenChange,
  menuOptions,
  triggerId: customTriggerId,
  items,
  ...menu
}: UseMenuOptions<Value>) {
  const id = useId()
  const triggerId = customTriggerId ?? `${id}-trigger`
  const ref = useRef<HTMLButtonElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  const change = (next: boolean) => {
    const result = onMenuOpenChange?.(next)
    if (next && result === false) return
    setIsOpen(next)
  }
  const closeAndFocusTrigger = () => {
    ref.current?.focus()
    change(false)
  }
  return {
    isOpen,
    trigger: {
      ref,
      id: triggerId,
      'aria-haspopup': menu.isSelected || menu.search ? ('listbox' as const) : ('menu' as const),
      'aria-expanded': isOpen,
      'aria-controls': isOpen ? id : undefined,
      onClick: () => change(!isOpen),
      onKeyDown: (event: KeyboardEvent) => {
        if (isOpen || (event.key !== 'ArrowDown' && event.key !== 'ArrowUp')) return
        event.preventDefault()
        ref.current?.click()
      },
    },
    menu: isOpen && (
      <AnchoredMenu
        {...menu}
        items={typeof items === 'function' ? items() : items}
        id={id}
        anchorRef={ref}
        labelledBy={triggerId}
        options={menuOptions}
        onSelect={(value, index) => {
          onSelect?.(value, index)
          if (!menu.isMultiple) closeAndFocusTrigger()
        }}
        onClose={reason => (reason === 'outside' ? change(false) : closeAndFocusTrigger())}
      />
    ),
  }
}
