import { mergeProps } from '@ark-ui/react/utils'
import { ChevronDown, ChevronUp, X } from 'lucide-react'
import {
  type FocusEvent,
  type KeyboardEvent,
  type MouseEvent,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react'
import { useTranslation } from 'react-i18next'
import type { MenuRowDefinition } from '@/ui/menu/menu-row'
import { BaseCombobox, type CommonComboboxProps } from './base-combobox'
import styles from './select-field.module.css'

interface ComboboxProps extends CommonComboboxProps {
  /** The label of the selected row. The field shows it until the user types. */
  selectedText: string
  /** Returns the rows that match the search, or all rows if it is empty. */
  findRows: (search: string) => MenuRowDefinition[]
  /** Called with each new search, for callers that request the rows from the service. */
  onSearch?: ((search: string) => void) | undefined
  /** The first row for every search, which stands for no selection. */
  noneRow?: MenuRowDefinition | undefined
  /** Isn't called for the row that is already selected. */
  onSelect: (key: string) => void
  /** Adds a button that clears the selection. */
  onClear?: (() => void) | undefined
  /** Shown if there are no rows. A function can return the state of a pending or failed search. */
  emptyMessage: string | ((search: string) => string)
  onEndReached?: (() => void) | undefined
}

/** A text field that searches a list of values while the user types, and selects one of them. */
export function Combobox({
  selectedText,
  findRows,
  onSearch,
  noneRow,
  onSelect,
  onClear,
  emptyMessage,
  placeholder = 'Search...',
  disabled,
  inputProps = {},
  ...field
}: ComboboxProps) {
  const { t } = useTranslation()
  const input = useRef<HTMLInputElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  const [typed, setTyped] = useState<string>()
  // The label of the selected row is in the field at first. It is not a search.
  const isSearching = typed !== undefined && !equalsIgnoringCase(typed, selectedText)
  const search = isSearching ? typed.trim() : ''
  const reportSearch = useEffectEvent(() => onSearch?.(search))
  // biome-ignore lint/correctness/useExhaustiveDependencies: each search is reported once
  useEffect(() => reportSearch(), [search])

  const found = isOpen ? findRows(search) : []
  const rows = noneRow ? [noneRow, ...found] : found
  const firstResultIndex = found.length > 0 ? rows.length - found.length : -1
  const change = (next: boolean) => {
    setIsOpen(next)
    if (!next) setTyped(undefined)
  }
  const Chevron = isOpen ? ChevronUp : ChevronDown
  return (
    <BaseCombobox
      {...field}
      {...{ placeholder, disabled, rows, isOpen }}
      inputRef={input}
      inputProps={mergeProps(
        {
          onFocus: selectText,
          // Enter selects a row. It must not submit a form around the field.
          onKeyDown: (event: KeyboardEvent) => isOpen && event.key === 'Enter' && event.preventDefault(),
        },
        inputProps,
      )}
      text={typed ?? selectedText}
      onInput={({ value }) => {
        setTyped(value)
        setIsOpen(true)
      }}
      onOpenChange={change}
      onSelect={index => {
        const row = rows[index]
        if (row && !row.isSelected) onSelect(row.key)
        change(false)
      }}
      fallbackIndex={search ? firstResultIndex : rows.findIndex(row => row.isSelected)}
      // After the last result, Arrow Down must not return to the row for no selection.
      staysAtEnd={search !== '' && noneRow !== undefined}
      message={found.length === 0 && (typeof emptyMessage === 'string' ? emptyMessage : emptyMessage(search))}
    >
      {onClear && selectedText && !disabled && (
        <button
          type="button"
          className={styles.button}
          aria-label={t('filterModal.clear')}
          onMouseDown={keepFocus}
          onClick={() => {
            onClear()
            change(false)
            input.current?.focus()
          }}
        >
          <X size={14} aria-hidden />
        </button>
      )}
      {/* Hidden from keyboard and screen reader users, who open the list from the field itself. */}
      <button
        type="button"
        tabIndex={-1}
        aria-hidden
        className={styles.button}
        disabled={disabled}
        onMouseDown={keepFocus}
        onClick={() => {
          change(!isOpen)
          input.current?.focus()
        }}
      >
        <Chevron size={16} />
      </button>
    </BaseCombobox>
  )
}

function equalsIgnoringCase(text: string, otherText: string): boolean {
  return text.trim().toLowerCase() === otherText.trim().toLowerCase()
}

/** Selects the text of the focused field, after the click that focused the field has set the caret. */
function selectText({ currentTarget: input }: FocusEvent<HTMLInputElement>) {
  // Selecting the text also focuses the field, which the user may have left by now.
  requestAnimationFrame(() => document.activeElement === input && input.select())
}

/** Keeps the focus in the field. Some browsers focus no pressed button, so the list would close before the click. */
function keepFocus(event: MouseEvent) {
  event.preventDefault()
}
