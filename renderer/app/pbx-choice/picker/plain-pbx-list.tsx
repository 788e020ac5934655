import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import type { PaginatedPbxList } from '@/core/records/user-pbxes'
import { formatCount } from '@/core/texts/counts'
import { useActiveMenuRow } from '@/ui/menu/active-menu-row'
import { MenuRowList } from '@/ui/menu/menu-row-list'
import { toPbxMenuRows } from './pbx-rows'
import styles from './picker.module.css'
import type { PbxPickerProps } from './picker-props'

/** Lists all PBXs of a user who has few. The list itself has the focus. */
export function PlainPbxList({
  page,
  currentPbxId,
  onSelect,
  listLabelledBy,
}: PbxPickerProps & { page: PaginatedPbxList }) {
  const { t } = useTranslation()
  const listId = useId()
  const rows = toPbxMenuRows(page.results, currentPbxId)
  const selectPbx = (index: number) => {
    const pbx = page.results[index]
    if (pbx) onSelect(pbx)
  }
  const active = useActiveMenuRow({
    rows,
    onSelect: selectPbx,
    initialIndex: rows.findIndex(row => row.isSelected),
  })
  return (
    <div className={styles.picker} data-inline>
      <p className={styles.count}>
        {t('pbxPicker.count', {
          count: page.count,
          replace: { count: formatCount(page.count) },
          defaultValue: '{{count}} PBXs',
        })}
      </p>
      <MenuRowList
        id={listId}
        role="listbox"
        hasFocus
        aria-labelledby={listLabelledBy}
        aria-label={listLabelledBy ? undefined : t('pbxPicker.allPbxs', 'All PBXs')}
        maxHeight="var(--pbx-list-height, 20rem)"
        onRowSelect={selectPbx}
        {...{ rows, active }}
      >
        {rows.length === 0 && <p className={styles.message}>{t('pbxPicker.noResults', 'No PBXs found')}</p>}
      </MenuRowList>
    </div>
  )
}
