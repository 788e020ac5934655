import { mergeProps } from '@ark-ui/react/utils'
import { ChevronDown, ChevronUp, X } from 'lucide-react'
import { type ComponentProps, type FocusEvent, type KeyboardEvent, useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useActiveRow } from '../menu/active-row'
import { Popup } from '../menu/popup'
import type { Row } from '../menu/row'
import { getRowId, RowList } from '../menu/row-list'
import { classNames } from '../theme/class-names'
import { useFieldAttributes } from './field-attributes'
import styles from './select-face.module.css'

/** What its callers decide about the looks of a field that searches. */
export interface ComboboxFace {
  id?: string | undefined
  placeholder?: string
  size?: 'sm' | 'md'
  /** The most height of the list. */
  maxH?: string | number
  inputProps?: ComponentProps<'input'>
}

interface ComboboxProps extends ComboboxFace {
  /** The words of the choice, which the field shows while nothing is typed. */
  chosenText: string
  /** What the search finds; everything for an empty one. */
  findRows: (search: string) => Row[]
  /** Stands first, whatever is searched for. */
  noneRow?: Row | undefined
  onChoose: (key: string) => void
  /** Gives the field a button that empties it. */
  onClear?: (() => void) | undefined
  emptyMessage: string
  width?: string | number
  disabled?: boolean | undefined
}

/** A text field that finds one of many values while the user types. */
export function Combobox({
  chosenText,
  findRows,
  noneRow,
  onChoose,
  onClear,
  emptyMessage,
  id,
  placeholder = 'Search...',
  size = 'md',
  width,
  maxH = 280,
  disabled,
  inputProps = {},
}: ComboboxProps) {
  const { t } = useTranslation()
  const listId = useId()
  const face = useRef<HTMLDivElement>(null)
  const input = useRef<HTMLInputElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  const [typed, setTyped] = useState<string>()
  // The words of the choice, as they stand in the field, search for nothing.
  const isSearching = typed !== undefined && !isSame(typed, chosenText)
  const search = isSearching ? typed.trim() : ''

  const found = isOpen ? findRows(search) : []
  const rows = noneRow ? [noneRow, ...found] : found
  const close = () => {
    setIsOpen(false)
    setTyped(undefined)
    active.clear()
  }
  const choose = (index: number) => {
    const row = rows[index]
    if (row) onChoose(row.key)
    close()
  }
  const firstFound = found.length > 0 ? rows.length - found.length : -1
  const active = useActiveRow({
    rows,
    onChoose: choose,
    input: typed ?? chosenText,
    fallbackIndex: search ? firstFound : rows.findIndex(row => row.isSelected),
  })
  const onKeyDown = (event: KeyboardEvent) => {
    const isArrow = event.key === 'ArrowDown' || event.key === 'ArrowUp'
    if (isArrow || (isOpen && event.key === 'Enter')) event.preventDefault()
    if (!isOpen) return isArrow && setIsOpen(true)
    if (event.key === 'Tab') close()
    else active.onKeyDown(event)
  }
  const Chevron = isOpen ? ChevronUp : ChevronDown
  const own: ComponentProps<'input'> = {
    ...useFieldAttributes(id),
    role: 'combobox',
    'aria-autocomplete': 'list',
    'aria-expanded': isOpen,
    'aria-controls': isOpen ? listId : undefined,
    'aria-activedescendant': getRowId(listId, active.index),
    autoComplete: 'off',
    className: classNames(styles.text, styles.input),
    placeholder,
    disabled,
    value: typed ?? chosenText,
    onClick: () => setIsOpen(true),
    onFocus: selectText,
    onKeyDown,
    onChange: event => {
      active.clear()
      setTyped(event.target.value)
      setIsOpen(true)
    },
  }
  return (
    <div ref={face} className={classNames(styles.field, styles[size])} style={{ width }}>
      <input type="text" {...mergeProps(own, inputProps)} ref={input} />
      {onClear && chosenText && !disabled && (
        <button
          type="button"
          className={styles.button}
          aria-label={t('filterModal.clear')}
          onClick={() => {
            onClear()
            close()
            input.current?.focus()
          }}
        >
          <X size={14} aria-hidden />
        </button>
      )}
      {/* The keyboard opens the list from the field itself. */}
      <button
        type="button"
        tabIndex={-1}
        aria-hidden
        className={styles.button}
        disabled={disabled}
        onClick={() => {
          if (isOpen) close()
          else setIsOpen(true)
          input.current?.focus()
        }}
      >
        <Chevron size={16} />
      </button>
      {isOpen && (
        <Popup anchorRef={face} onClose={close}>
          <p role="status" className={styles.message}>
            {search && found.length === 0 && emptyMessage}
          </p>
          <RowList
            id={listId}
            role="listbox"
            aria-label={placeholder}
            maxHeight={maxH}
            onChoose={choose}
            {...{ rows, active }}
          />
        </Popup>
      )}
    </div>
  )
}

function isSame(one: string, other: string): boolean {
  return one.trim().toLowerCase() === other.trim().toLowerCase()
}

/** A press that gives the focus also sets the caret: the text is selected after it. */
function selectText({ currentTarget: input }: FocusEvent<HTMLInputElement>) {
  requestAnimationFrame(() => input.select())
}
