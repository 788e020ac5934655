import { ChevronDown, ChevronUp } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { TextButton, type TextButtonProps, TextButtonVariant } from '../button/text-button'
import { useTooltip } from '../button/use-tooltip'
import { type MenuTriggerProps, useMenu } from '../menu/use-menu'

interface DropdownSelectButtonProps<Value>
  extends MenuTriggerProps<Value>,
    Pick<TextButtonProps, 'leftIcon'> {
  /** The label while the chosen item has none of its own. */
  children?: ReactNode
  tooltipLabel?: ReactNode
  variant?: TextButtonVariant
  /** The ids of what says what is chosen here, where the button alone does not. */
  labelledBy?: string
  /** The chosen item; the button remembers it by itself unless given. */
  selectedIndex?: number | undefined
}

/** A choice among a few values that looks like a link, for where a field would say too much. */
export function DropdownSelectButton<Value>({
  children,
  tooltipLabel,
  selectedIndex,
  leftIcon,
  variant = TextButtonVariant.Gray_900,
  labelledBy,
  ...menuProperties
}: DropdownSelectButtonProps<Value>) {
  const { items, onSelect } = menuProperties
  const [lastIndex, setLastIndex] = useState(0)
  const chosen = items[selectedIndex ?? lastIndex]
  const { isOpen, trigger, menu } = useMenu({
    ...menuProperties,
    initialFocusIndex: selectedIndex ?? lastIndex,
    isSelected: value => value === chosen?.value,
    onSelect: (value, index) => {
      setLastIndex(index)
      onSelect?.(value, index)
    },
  })
  const tooltip = useTooltip(trigger, { content: tooltipLabel, disabled: isOpen })
  return (
    <>
      <TextButton
        ref={trigger.ref}
        rightIcon={isOpen ? ChevronUp : ChevronDown}
        textButtonProps={{
          ...tooltip.trigger,
          ...(labelledBy && { 'aria-labelledby': `${labelledBy} ${trigger.id}` }),
        }}
        {...{ leftIcon, variant }}
      >
        {chosen?.buttonLabel ?? children ?? chosen?.content}
      </TextButton>
      {tooltip.bubble}
      {menu}
    </>
  )
}
