import type { RecordSearch } from '@/core/cache/record-search'
import { Combobox } from './combobox'
import type { ListFieldFace } from './list-field'

interface RecordComboboxProps<Entry> extends ListFieldFace {
  records: RecordSearch<Entry>
  describe: (record: Entry) => { key: string; label: string }
  chosen: Entry | undefined
  onChoose: (record: Entry) => void
  texts: { searching: string; failed: string; noMatches: string }
}

/** Finds one of more records than a list could hold. Only typing searches, and always. */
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
      // What was found for another text is not chosen by a hasty Enter.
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
