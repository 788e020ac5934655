import { Checkbox } from '@/ui/fields/checkbox'
import { type RowSelectionStore, useIsRowSelected, useSelectedRows } from './row-selection'

interface RowCheckboxProps<Entry extends { id: number | string }> {
  selection: RowSelectionStore<Entry>
  entry: Entry
  label: string
}

export function RowCheckbox<Entry extends { id: number | string }>({
  selection,
  entry,
  label,
}: RowCheckboxProps<Entry>) {
  return (
    <Checkbox
      aria-label={label}
      checked={useIsRowSelected(selection, entry.id)}
      onCheckedChange={isChecked => selection.toggle(entry, isChecked)}
    />
  )
}

interface SelectPageCheckboxProps<Entry extends { id: number | string }> {
  selection: RowSelectionStore<Entry>
  rows: readonly Entry[]
  /** The next rows are loading. The shown ones can't be selected, because they are about to be replaced. */
  disabled: boolean
  label: string
}

/** Selects exactly the rows of the current page, or clears the selection of all pages. */
export function SelectPageCheckbox<Entry extends { id: number | string }>({
  selection,
  rows,
  disabled,
  label,
}: SelectPageCheckboxProps<Entry>) {
  useSelectedRows(selection)
  const count = rows.filter(({ id }) => selection.has(id)).length
  return (
    <Checkbox
      aria-label={label}
      disabled={disabled}
      checked={count > 0 && count === rows.length ? true : count > 0 && 'indeterminate'}
      onCheckedChange={isChecked => selection.replace(isChecked ? rows : [])}
    />
  )
}
