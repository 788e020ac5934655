import { Search } from 'lucide-react'
import { useEffect, useRef } from 'react'
import type { ActiveMenuRowState } from './active-menu-row'
import styles from './list-search-field.module.css'
import { getMenuRowId } from './menu-row-list'

interface ListSearchFieldProps {
  /** The id of the list below. The arrow keys move through it while this field keeps the focus. */
  listId: string
  active: ActiveMenuRowState
  label?: string
  placeholder: string
  text: string
  onChange: (text: string) => void
  takesFocus?: boolean
}

export function ListSearchField({
  listId,
  active,
  placeholder,
  label = placeholder,
  text,
  onChange,
  takesFocus = false,
}: ListSearchFieldProps) {
  const input = useRef<HTMLInputElement>(null)
  useEffect(() => {
    if (takesFocus) input.current?.focus({ preventScroll: true })
  }, [takesFocus])
  return (
    <div className={styles.search}>
      <input
        ref={input}
        type="text"
        role="combobox"
        aria-label={label}
        aria-autocomplete="list"
        aria-expanded
        aria-controls={listId}
        aria-activedescendant={getMenuRowId(listId, active.index)}
        autoComplete="off"
        placeholder={placeholder}
        value={text}
        onChange={event => {
          active.clear()
          onChange(event.target.value)
        }}
        onKeyDown={event => {
          active.onKeyDown(event)
          // Enter selects a row. It must not submit a form around the list.
          if (event.key === 'Enter') event.preventDefault()
        }}
      />
      <Search size={16} aria-hidden />
    </div>
  )
}
