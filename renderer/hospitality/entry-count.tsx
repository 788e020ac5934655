/*
 * Renders the number of table rows in a live status region, so that screen readers announce
 * changes. The longer text with both numbers appears only when the filter hides some rows.
 */
import { useTranslation } from 'react-i18next'
import { formatCount } from '@/core/texts/counts'

/** Shows how many rows match the search. */
export function EntryCount({ filtered, total }: { filtered: number; total: number }) {
  const { t } = useTranslation()
  // `count` stays a number because i18next picks the plural form from it, while `replace` puts the
  // formatted number into the text.
  return (
    <p role="status">
      {filtered === total
        ? t('hotels.tableToolbar.entriesOnly', { count: total, replace: { count: formatCount(total) } })
        : t('hotels.tableToolbar.entriesFiltered', {
            filtered: formatCount(filtered),
            total: formatCount(total),
          })}
    </p>
  )
}
