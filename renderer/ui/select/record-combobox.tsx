import type { RecordSearch } from '@/core/cache/record-search'
import { Combobox } from './combobox'
import type { CommonComboboxProps } from './list-field'

interface RecordComboboxProps<Entry> extends CommonComboboxProps {
  records: RecordSearch<Entry>
  describe: (record: Entry) => { key: string; label: string }
  chosen: Entry | undefined
  onChoose: (record: Entry) => void
  texts: { searching: string; failed: string; noMatches: string }
}

/** A combobox for records of which there are too many to load. The service searches them while the user types. */
export function RecordCombobox<Entry>({
  records: { found, search, hasFailed, find },
  describe,
  chosen,
  onChoose,
  texts,
  ...face
}: RecordComboboxProps<Entry>) {
  const chosenRow = chosen && describe(chosen)
  return (
    <Combobox
      {...face}
      chosenText={chosenRow?.label ?? ''}
      // Results for a previous text are left out, so that Enter can't select one of them.
      findRows={wanted =>
        (wanted === search ? (found ?? []) : []).map(record => {
          const { key, label } = describe(record)
          return { key, content: label, isSelected: key === chosenRow?.key }
        })
      }
      onSearch={find}
      emptyMessage={wanted =>
        hasFailed ? texts.failed : found && wanted === search ? texts.noMatches : texts.searching
      }
      onChoose={key => {
        const record = found?.find(entry => describe(entry).key === key)
        if (record) onChoose(record)
      }}
    />
  )
}
