import { ChevronDown, ChevronUp } from 'lucide-react'
import { type ReactNode, useId, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { MenuItem, MenuOptions } from '../menu/anchored-menu'
import { useMenu } from '../menu/use-menu'
import { classNames } from '../theme/class-names'
import styles from './select-face.module.css'

interface MultiDropdownProps {
  /** The id of what names the field; the choice follows it. */
  labelledBy: string
  items: readonly MenuItem<string>[]
  selectedValues: readonly string[]
  onSelectionChange: (values: string[]) => void
  /** Stands for no choice. */
  placeholder: string
  /** Once as many are selected, others can only take their place. */
  maxSelection?: number
  /** That of its place unless given. */
  width?: string
  menuOptions?: MenuOptions
  onOpen?: () => void
  /** Above the items, as why there are none. */
  header?: ReactNode
}

/** A field in which any number of values is chosen, from a list that is searched. */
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
  // Those chosen before stand first. No row moves while the list is open.
  const [first, setFirst] = useState<readonly string[]>([])
  const isFull = selectedValues.length >= maxSelection
  const selected = useMemo(() => new Set(selectedValues), [selectedValues])
  const ordered = useMemo(() => {
    const isFirst = new Set(first)
    return items.toSorted((one, other) => Number(isFirst.has(other.value)) - Number(isFirst.has(one.value)))
  }, [items, first])
  const { isOpen, trigger, menu } = useMenu({
    triggerId,
    items: () => ordered.map(item => ({ ...item, clickDisabled: isFull && !selected.has(item.value) })),
    isSelected: value => selected.has(value),
    isMultiple: true,
    search: {},
    onMenuOpenChange: isOpening => {
      setFirst(selectedValues)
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
