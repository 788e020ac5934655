import { Check } from 'lucide-react'
import { type HTMLAttributes, memo, useLayoutEffect, useRef } from 'react'
import type { MenuRowDefinition } from './menu-row'
import styles from './menu-row-list.module.css'

const LIST = '[role=menu], [role=listbox]'

interface RowBoxProps extends HTMLAttributes<HTMLDivElement> {
  role: 'menuitem' | 'option'
  row: MenuRowDefinition
  isActive: boolean
  /** The list scrolls to this row. */
  isInView: boolean
  hasFocus: boolean
  isMultiple: boolean
}

/**
 * A row of a `MenuRowList`. The list handles the pointer events, so that `memo` only renders rows that have changed.
 */
export const MenuRowView = memo(function RowBox({
  role,
  row,
  isActive,
  isInView,
  hasFocus,
  isMultiple,
  ...attributes
}: RowBoxProps) {
  const element = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    if (hasFocus && canTakeFocus(element.current)) element.current?.focus({ preventScroll: true })
  }, [hasFocus])
  const hasRendered = useRef(false)
  useLayoutEffect(() => {
    const slot = element.current?.parentElement
    if (slot && isInView) scrollRowIntoView(slot, !hasRendered.current)
    hasRendered.current = true
  }, [isInView])
  const isOption = role === 'option'
  return (
    <div
      {...attributes}
      ref={element}
      className={styles.row}
      role={role}
      {...(isOption && { 'aria-selected': Boolean(row.isSelected) })}
      aria-current={row.isCurrent || undefined}
      tabIndex={hasFocus ? 0 : -1}
      aria-disabled={row.isDisabled || undefined}
      data-highlighted={isActive || undefined}
    >
      {isMultiple && (
        <span className={styles.box} data-checked={row.isSelected || undefined}>
          {row.isSelected && <Check size={12} strokeWidth={3} aria-hidden />}
        </span>
      )}
      <div className={styles.content}>{row.content}</div>
      {isOption && !isMultiple && row.isSelected && <Check size={16} className={styles.mark} aria-hidden />}
    </div>
  )
})

/** Scrolls a row to the nearest edge of the list, or to its middle if the row comes from far outside the view. */
function scrollRowIntoView(slot: HTMLElement, isNewlyRendered: boolean): void {
  slot.scrollIntoView?.({ block: 'nearest' })
  const list = slot.closest(LIST)
  if (!list || !isNewlyRendered) return
  const [row, view] = [slot.getBoundingClientRect(), list.getBoundingClientRect()]
  list.scrollTop += row.top - view.top - (view.height - row.height) / 2
}

/** Returns whether the row may take the focus. Moving the pointer must not take it from elements outside the list. */
function canTakeFocus(row: HTMLElement | null): boolean {
  const { activeElement, body } = document
  return activeElement === body || Boolean(row?.closest(LIST)?.contains(activeElement))
}
