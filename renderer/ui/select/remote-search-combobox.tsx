import type { RecordSearchState } from '@/core/cache/record-search'
import type { CommonComboboxProps } from './base-combobox'
import { Combobox } from './combobox'

interface RemoteSearchComboboxProps<Entry> extends CommonComboboxProps {
  records: RecordSearchState<Entry>
  getOption: (record: Entry) => { key: string; label: string }
  selected: Entry | undefined
  onSelect: (record: Entry) => void
  texts: { searching: string; failed: string; noMatches: string }
}

/** A combobox for records of which there are too many to load. The service searches them while the user types. */
export function RemoteSearchCombobox<Entry>({
  records: { found, search, hasFailed, find },
  getOption,
  selected,
  onSelect,
  texts,
  ...field
}: RemoteSearchComboboxProps<Entry>) {
  const selectedOption = selected && getOption(selected)
  return (
    <Combobox
      {...field}
      selectedText={selectedOption?.label ?? ''}
      // Results for a previous text are left out, so that Enter can't select one of them.
      findRows={searchText =>
        (searchText === search ? (found ?? []) : []).map(record => {
          const { key, label } = getOption(record)
          return { key, content: label, isSelected: key === selectedOption?.key }
        })
      }
      onSearch={find}
      emptyMessage={searchText =>
        hasFailed ? texts.failed : found && searchText === search ? texts.noMatches : texts.searching
      }
      onSelect={key => {
        const record = found?.find(entry => getOption(entry).key === key)
        if (record) onSelect(record)
      }}
    />
  )
}
