import { useTranslation } from 'react-i18next'
import type { Extension } from '@/core/service/extensions'
import { type RowSelectionStore, useSelectedRows } from '@/ui/list/row-selection'

/** Shows how many lines are selected on all pages. */
export function SelectedLineCount({ selection }: { selection: RowSelectionStore<Extension> }) {
  const { t } = useTranslation()
  const count = useSelectedRows(selection).length
  return (
    <p role="status">
      {count > 0 && t('extensions.list.linesSelected', { count, suffix: count === 1 ? '' : 's' })}
    </p>
  )
}
