import { ChevronDown, ChevronUp } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { TextButton, type TextButtonProps, TextButtonVariant } from '../button/text-button'
import { useTooltip } from '../button/use-tooltip'
import { type CommonMenuButtonProps, useMenu } from '../menu/use-menu'

interface DropdownSelectButtonProps<Value>
  extends CommonMenuButtonProps<Value>,
    Pick<TextButtonProps, 'leftIcon'> {
  /** The text of the button, unless the selected item has a `buttonLabel`. */
  children?: ReactNode
  tooltipLabel?: ReactNode
  variant?: TextButtonVariant
  /** The ids of elements whose text precedes that of the button in its accessible name. */
  labelledBy?: string
  /** Index of the selected item. Without it, the button stores the selection itself. */
  selectedIndex?: number | undefined
}

/** Selects one of a few values. It looks like a link, for places where a field would be too prominent. */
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
  const selectedItem = items[selectedIndex ?? lastIndex]
  const { isOpen, trigger, menu } = useMenu({
    ...menuProperties,
    initialFocusIndex: selectedIndex ?? lastIndex,
    isSelected: value => value === selectedItem?.value,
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
        {selectedItem?.buttonLabel ?? children ?? selectedItem?.content}
      </TextButton>
      {tooltip.bubble}
      {menu}
    </>
  )
}
