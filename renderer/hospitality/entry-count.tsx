import { useTranslation } from 'react-i18next'

/** Shows how many rows match the search. */
export function EntryCount({ filtered, total }: { filtered: number; total: number }) {
  const { t } = useTranslation()
  return (
    <p role="status">
      {filtered === total
        ? t('hotels.tableToolbar.entriesOnly', { count: total })
        : t('hotels.tableToolbar.entriesFiltered', { filtered, total })}
    </p>
  )
}
