import { ArrowUp } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { classNames } from '@/ui/theme/class-names'
import styles from './sortable-column-header.module.css'

type Direction = 'asc' | 'desc'

/** The sorting as a field and a direction, or as one text in which a leading minus means descending order. */
type Sorting =
  | {
      sortField: string | undefined
      direction: Direction
      onSortChange: (field: string, direction: Direction) => void
    }
  | { ordering: string | undefined; onOrderingChange: (ordering: string) => void }

type SortableColumnHeaderProps = Sorting & {
  label: ReactNode
  field: string
  columnHeaderProps?: ComponentProps<'th'>
  buttonProps?: ComponentProps<'button'>
}

export function SortableColumnHeader({
  label,
  field,
  columnHeaderProps,
  buttonProps,
  ...sorting
}: SortableColumnHeaderProps) {
  const direction = getDirection(field, sorting)
  const toggle = () => {
    const next = direction === 'asc' ? 'desc' : 'asc'
    if ('onSortChange' in sorting) sorting.onSortChange(field, next)
    else sorting.onOrderingChange(next === 'desc' ? `-${field}` : field)
  }
  return (
    <th
      {...columnHeaderProps}
      className={classNames(styles.header, columnHeaderProps?.className)}
      aria-sort={direction ? (direction === 'asc' ? 'ascending' : 'descending') : 'none'}
      data-direction={direction}
    >
      <button
        type="button"
        onClick={toggle}
        {...buttonProps}
        className={classNames(styles.button, buttonProps?.className)}
      >
        {label}
        <ArrowUp size={14} className="sortable-column-header-icon" aria-hidden />
      </button>
    </th>
  )
}

function getDirection(field: string, sorting: Sorting): Direction | undefined {
  if ('onSortChange' in sorting) return sorting.sortField === field ? sorting.direction : undefined
  if (sorting.ordering === field) return 'asc'
  return sorting.ordering === `-${field}` ? 'desc' : undefined
}
