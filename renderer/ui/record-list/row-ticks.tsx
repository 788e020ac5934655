import { Checkbox } from '../form/checkbox'
import { type RowSelection, useIsTicked, useTickedRows } from './row-selection'

interface RowTickProps<Entry extends { id: number | string }> {
  selection: RowSelection<Entry>
  entry: Entry
  label: string
}

export function RowTick<Entry extends { id: number | string }>({
  selection,
  entry,
  label,
}: RowTickProps<Entry>) {
  return (
    <Checkbox
      aria-label={label}
      checked={useIsTicked(selection, entry.id)}
      onCheckedChange={isTicked => selection.tick(entry, isTicked)}
    />
  )
}

interface PageTickProps<Entry extends { id: number | string }> {
  selection: RowSelection<Entry>
  rows: readonly Entry[]
  /** Others are on their way: nobody means these. */
  isLate: boolean
  label: string
}

/** Ticks exactly the rows of the page; cleared, it leaves none. */
export function PageTick<Entry extends { id: number | string }>({
  selection,
  rows,
  isLate,
  label,
}: PageTickProps<Entry>) {
  useTickedRows(selection)
  const count = rows.filter(({ id }) => selection.has(id)).length
  return (
    <Checkbox
      aria-label={label}
      disabled={isLate}
      checked={count > 0 && count === rows.length ? true : count > 0 && 'indeterminate'}
      onCheckedChange={isTicked => selection.replace(isTicked ? rows : [])}
    />
  )
}
