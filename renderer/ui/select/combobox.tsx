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
import type { Row } from '../menu/row'
import { ListField, type ListFieldFace } from './list-field'
import styles from './select-face.module.css'

interface ComboboxProps extends ListFieldFace {
  /** The words of the choice, which the field shows while nothing is typed. */
  chosenText: string
  /** What the search finds; everything for an empty one. */
  findRows: (search: string) => Row[]
  /** Told each search, where the rows are found elsewhere. */
  onSearch?: ((search: string) => void) | undefined
  /** Stands first, whatever is searched for. */
  noneRow?: Row | undefined
  onChoose: (key: string) => void
  /** Gives the field a button that empties it. */
  onClear?: (() => void) | undefined
  /** Stands in the place of rows; where these are found elsewhere, what the search has come to. */
  emptyMessage: string | ((search: string) => string)
  onEndReached?: (() => void) | undefined
}

/** A text field that finds one of many values while the user types. */
export function Combobox({
  chosenText,
  findRows,
  onSearch,
  noneRow,
  onChoose,
  onClear,
  emptyMessage,
  placeholder = 'Search...',
  disabled,
  inputProps = {},
  ...face
}: ComboboxProps) {
  const { t } = useTranslation()
  const input = useRef<HTMLInputElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  const [typed, setTyped] = useState<string>()
  // The words of the choice, as they stand in the field, search for nothing.
  const isSearching = typed !== undefined && !isSame(typed, chosenText)
  const search = isSearching ? typed.trim() : ''
  const tellSearch = useEffectEvent(() => onSearch?.(search))
  // biome-ignore lint/correctness/useExhaustiveDependencies: each search is told once
  useEffect(() => tellSearch(), [search])

  const found = isOpen ? findRows(search) : []
  const rows = noneRow ? [noneRow, ...found] : found
  const firstFound = found.length > 0 ? rows.length - found.length : -1
  const change = (next: boolean) => {
    setIsOpen(next)
    if (!next) setTyped(undefined)
  }
  const Chevron = isOpen ? ChevronUp : ChevronDown
  return (
    <ListField
      {...face}
      {...{ placeholder, disabled, rows, isOpen }}
      inputRef={input}
      inputProps={mergeProps(
        {
          onFocus: selectText,
          // It chooses; a form around the field is not sent.
          onKeyDown: (event: KeyboardEvent) => isOpen && event.key === 'Enter' && event.preventDefault(),
        },
        inputProps,
      )}
      text={typed ?? chosenText}
      onType={({ value }) => {
        setTyped(value)
        setIsOpen(true)
      }}
      onOpenChange={change}
      onChoose={index => {
        const row = rows[index]
        if (row) onChoose(row.key)
        change(false)
      }}
      fallbackIndex={search ? firstFound : rows.findIndex(row => row.isSelected)}
      // Whoever has found the only one, and goes down to it, does not mean none.
      staysAtEnd={search !== '' && noneRow !== undefined}
      message={found.length === 0 && (typeof emptyMessage === 'string' ? emptyMessage : emptyMessage(search))}
    >
      {onClear && chosenText && !disabled && (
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
      {/* The keyboard opens the list from the field itself. */}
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
    </ListField>
  )
}

function isSame(one: string, other: string): boolean {
  return one.trim().toLowerCase() === other.trim().toLowerCase()
}

/** A press that gives the focus also sets the caret: the text is selected after it. */
function selectText({ currentTarget: input }: FocusEvent<HTMLInputElement>) {
  // Somebody who has gone on by then would be taken back: to select a text gives it the focus too.
  requestAnimationFrame(() => document.activeElement === input && input.select())
}

/** Some browsers give it to no button, and the list would close before the click. */
function keepFocus(event: MouseEvent) {
  event.preventDefault()
}
