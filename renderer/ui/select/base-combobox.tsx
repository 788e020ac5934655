import { mergeProps } from '@ark-ui/react/utils'
import { type ComponentProps, type KeyboardEvent, type ReactNode, type RefObject, useId, useRef } from 'react'
import { useActiveMenuRow } from '@/ui/menu/active-menu-row'
import type { MenuRowDefinition } from '@/ui/menu/menu-row'
import { getMenuRowId, MenuRowList } from '@/ui/menu/menu-row-list'
import { Popup } from '@/ui/menu/popup'
import { classNames } from '@/ui/theme/class-names'
import { useFieldAttributes } from './field-attributes'
import styles from './select-field.module.css'

/** The props that each combobox passes on to its field. */
export interface CommonComboboxProps {
  id?: string | undefined
  placeholder?: string
  size?: 'sm' | 'md'
  width?: string | number | undefined
  /** The maximum height of the list. */
  maxH?: string | number
  disabled?: boolean | undefined
  inputProps?: ComponentProps<'input'>
}

interface BaseComboboxProps extends CommonComboboxProps {
  text: string
  onInput: (input: HTMLInputElement) => void
  rows: readonly MenuRowDefinition[]
  onSelect: (index: number) => void
  /** Index of the row that Enter selects until the user moves to another one. */
  fallbackIndex?: number
  isOpen: boolean
  onOpenChange: (isOpen: boolean) => void
  /** Shown above the rows, or instead of them. */
  message?: ReactNode
  listLabel?: string
  /** Called each time that the last row is rendered, for example to load more rows. */
  onEndReached?: (() => void) | undefined
  /** Arrow Down stays on the last row instead of moving to the first one. */
  staysAtEnd?: boolean
  inputRef?: RefObject<HTMLInputElement | null> | undefined
  /** Elements at the end of the field, such as buttons. */
  children?: ReactNode
}

/**
 * A text field with a list below it. The arrow keys move through the list while the field keeps the focus. The caller
 * finds the rows for the text.
 */
export function BaseCombobox({
  text,
  onInput,
  rows,
  onSelect,
  fallbackIndex = -1,
  isOpen,
  onOpenChange,
  message,
  listLabel,
  onEndReached,
  staysAtEnd,
  inputRef,
  children,
  id,
  placeholder,
  size = 'md',
  width,
  maxH = 280,
  disabled,
  inputProps = {},
}: BaseComboboxProps) {
  const listId = useId()
  const fieldRef = useRef<HTMLDivElement>(null)
  const change = (next: boolean) => {
    if (!next) active.clear()
    onOpenChange(next)
  }
  const selectRow = (index: number) => {
    active.clear()
    onSelect(index)
  }
  const active = useActiveMenuRow({ rows, onSelect: selectRow, input: text, fallbackIndex, staysAtEnd })
  const onKeyDown = (event: KeyboardEvent) => {
    const isArrow = event.key === 'ArrowDown' || event.key === 'ArrowUp'
    if (isArrow) event.preventDefault()
    if (!isOpen) return isArrow && change(true)
    if (event.key === 'Tab') change(false)
    else active.onKeyDown(event)
  }
  const ownProps: ComponentProps<'input'> = {
    ...useFieldAttributes(id),
    role: 'combobox',
    'aria-autocomplete': 'list',
    'aria-expanded': isOpen,
    'aria-controls': isOpen ? listId : undefined,
    'aria-activedescendant': isOpen ? getMenuRowId(listId, active.index) : undefined,
    autoComplete: 'off',
    className: classNames(styles.text, styles.input),
    placeholder,
    disabled,
    value: text,
    onClick: () => change(true),
    onKeyDown,
    onChange: event => {
      active.clear()
      onInput(event.currentTarget)
    },
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the handler only detects that the focus has left
    <div
      ref={fieldRef}
      className={classNames(styles.field, styles[size])}
      style={{ width }}
      onBlur={event => {
        if (!event.currentTarget.contains(event.relatedTarget)) change(false)
      }}
    >
      <input type="text" {...mergeProps(ownProps, inputProps)} ref={inputRef} />
      {children}
      {isOpen && (
        <Popup anchorRef={fieldRef} onClose={() => change(false)}>
          <p role="status" className={styles.message}>
            {message}
          </p>
          <MenuRowList
            id={listId}
            role="listbox"
            aria-label={listLabel ?? placeholder}
            maxHeight={maxH}
            onRowSelect={selectRow}
            {...{ rows, active, onEndReached }}
          />
        </Popup>
      )}
    </div>
  )
}
