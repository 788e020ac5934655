import { useTranslation } from 'react-i18next'

/** How many of the rows a search has left. */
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
