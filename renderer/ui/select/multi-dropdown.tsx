import { ChevronDown, ChevronUp } from 'lucide-react'
import { type ReactNode, useId, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { MenuItemDefinition, MenuLayoutOptions } from '../menu/anchored-menu'
import { useMenu } from '../menu/use-menu'
import { classNames } from '../theme/class-names'
import styles from './select-field.module.css'

interface MultiDropdownProps {
  /** The id of the label. In the accessible name of the field, the selection follows it. */
  labelledBy: string
  items: readonly MenuItemDefinition<string>[]
  selectedValues: readonly string[]
  onSelectionChange: (values: string[]) => void
  /** Shown while nothing is selected. */
  placeholder: string
  /** Once this many values are selected, the user must deselect one before selecting another. */
  maxSelection?: number
  /** By default, the field is as wide as its container. */
  width?: string
  menuOptions?: MenuLayoutOptions
  onOpen?: () => void
  /** Shown above the items, for example the reason why there are none. */
  header?: ReactNode
}

/** A field for selecting several values from a list with a search field. */
export function MultiDropdown({
  labelledBy,
  items,
  selectedValues,
  onSelectionChange,
  placeholder,
  maxSelection = Number.POSITIVE_INFINITY,
  width,
  menuOptions,
  onOpen,
  header,
}: MultiDropdownProps) {
  const { t } = useTranslation()
  const triggerId = useId()
  // The values that were selected when the list opened come first. Rows must not move while the list is open.
  const [firstValues, setFirstValues] = useState<readonly string[]>([])
  const isFull = selectedValues.length >= maxSelection
  const selected = useMemo(() => new Set(selectedValues), [selectedValues])
  const ordered = useMemo(() => {
    const firstValueSet = new Set(firstValues)
    return items.toSorted(
      (one, other) => Number(firstValueSet.has(other.value)) - Number(firstValueSet.has(one.value)),
    )
  }, [items, firstValues])
  const { isOpen, trigger, menu } = useMenu({
    triggerId,
    items: () => ordered.map(item => ({ ...item, clickDisabled: isFull && !selected.has(item.value) })),
    isSelected: value => selected.has(value),
    isMultiple: true,
    search: {},
    onMenuOpenChange: isOpening => {
      setFirstValues(selectedValues)
      if (isOpening) onOpen?.()
    },
    onSelect: value =>
      onSelectionChange(
        selected.has(value) ? selectedValues.filter(other => other !== value) : [...selectedValues, value],
      ),
    menuOptions,
    header,
  })
  const [only] = selectedValues
  const Chevron = isOpen ? ChevronUp : ChevronDown
  return (
    <>
      <button
        type="button"
        aria-labelledby={`${labelledBy} ${triggerId}`}
        {...trigger}
        className={styles.field}
        style={{ width }}
      >
        <span className={classNames(styles.text, only === undefined && styles.placeholder)}>
          {only === undefined
            ? placeholder
            : selectedValues.length > 1
              ? t('dropdownSelect.selected', { count: selectedValues.length })
              : (items.find(({ value }) => value === only)?.buttonLabel ?? only)}
        </span>
        <Chevron size={16} className={styles.chevron} aria-hidden />
      </button>
      {menu}
    </>
  )
}
