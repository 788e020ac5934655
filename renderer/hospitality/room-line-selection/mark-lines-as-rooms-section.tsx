/*
 * Lists the lines of a PBX in a searchable table, with a checkbox for each line and a switch in
 * the header for the search results. Both kinds of change go through mutations that update or
 * invalidate the cached query shown here, so the table needs no copy of the marks. While a bulk
 * change runs, a progress message appears below the table.
 */
import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { useClientSideRecordList } from '@/core/cache/record-list'
import type { ExtensionLine } from '@/core/service/extensions'
import { Checkbox } from '@/ui/fields/checkbox'
import { Switch } from '@/ui/fields/switch'
import { type RecordColumn, RecordTable } from '@/ui/list/record-table'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { EntryCount } from '../entry-count'
import type { CurrentHotel } from '../records/hotel'
import { hotelPbxLinesQuery } from '../records/rooms'
import { formatRoomStatusAndChangeTime } from './format-room-status-and-time'
import { useMarkLinesAsRooms, useToggleLineAsRoom } from './mark-lines-as-rooms'
import styles from './mark-lines-as-rooms-section.module.css'

interface MarkLinesAsRoomsSectionProps {
  pbx: CurrentHotel['pbx']
  /**
   * Without this permission the table stays readable, but its checkboxes and the switch are
   * disabled.
   */
  mayEdit: boolean
}

const PAGE_SIZES = [25, 50, 100, 250, 500]

/** Selects which lines of the PBX are rooms, one at a time or all search results together. */
export function MarkLinesAsRoomsSection({ pbx, mayEdit }: MarkLinesAsRoomsSectionProps) {
  const { t, i18n } = useTranslation()
  // The mutations build their key with the same function and PBX, which is how their cache changes
  // reach this table.
  const lines = useQuery(hotelPbxLinesQuery({ pbx }))
  const list = useClientSideRecordList({ query: lines, records: lines.data, readText: getSearchText })
  const toggle = useToggleLineAsRoom(pbx)
  const activate = useMarkLinesAsRooms(pbx)
  // Either pending request blocks all checkboxes and the switch, so a bulk change can't start
  // while a single change may still be reverted, or the reverse.
  const isDisabled = !mayEdit || toggle.isPending || activate.isPending
  const found = list.found ?? []
  // Sends just the lines whose mark differs. If the found lines are on, off and off, switching on
  // sends the last two ids. If none differ, no request is made.
  const activateAll = (isActive: boolean) => {
    const ids = found.filter(({ hospitality }) => hospitality !== isActive).map(({ id }) => id)
    if (ids.length > 0) activate.mutate({ ids, isActive })
  }
  // The switch is on if all found lines are rooms, so with a mixed result a click turns the others
  // on. `every` is true for an empty list, hence the length check, which shows the switch as off
  // if nothing is found.
  const columns: RecordColumn<ExtensionLine>[] = [
    {
      key: 'active',
      label: (
        <span className={styles.all}>
          {t('hotels.settings.active')}
          <Switch
            size="sm"
            aria-label={t('hotels.settings.toggleAllActiveAria', 'Toggle all rooms active')}
            checked={found.length > 0 && found.every(({ hospitality }) => hospitality)}
            disabled={isDisabled || found.length === 0}
            onCheckedChange={activateAll}
          />
          {t('hotels.settings.enableDisableAll', '(enable/disable all)')}
        </span>
      ),
      width: '15rem',
      // The new value of the checkbox is ignored. The mutation gets the line as it was before the
      // click and inverts its mark.
      render: line => (
        <Checkbox
          aria-label={t('hotels.settings.roomActiveAria', { number: line.number })}
          checked={line.hospitality}
          disabled={isDisabled}
          onCheckedChange={() => toggle.mutate(line)}
        />
      ),
    },
    {
      key: 'number',
      label: t('hotels.settings.roomNumber'),
      width: '8rem',
      render: ({ number }) => number,
    },
    {
      key: 'name',
      label: t('hotels.settings.extensionName'),
      width: 'minmax(8rem, 1fr)',
      render: ({ name }) => name || t('hotels.common.placeholder'),
    },
    {
      key: 'status',
      label: t('hotels.settings.currentStatus'),
      width: 'minmax(10rem, 1fr)',
      render: ({ hospitality_status }) => formatRoomStatusAndChangeTime(t, i18n.language, hospitality_status),
    },
  ]
  return (
    <div className={styles.section}>
      <RecordTable
        title={t('hotels.settings.activation')}
        {...{ list, columns }}
        search={{ label: t('hotels.common.search'), placeholder: t('hotels.settings.searchRoomsOrNames') }}
        notice={lines.data && <EntryCount filtered={found.length} total={lines.data.length} />}
        errorTitle={t('hotels.errors.loadExtensions')}
        emptyState={<EmptyState title={t('hotels.settings.noExtensionsForPbx')} />}
        noResults={<EmptyState title={t('hotels.settings.noMatchingExtensions')} />}
        paginationTexts="hotels.pagination"
        pageSizes={PAGE_SIZES}
        showAllOption
      />
      {activate.isPending && (
        <div className={styles.busy}>
          <LoadingState title={formatProgress()} />
          <p>{t('hotels.settings.bulkToggleInProgressHint', 'This operation can take up to a minute.')}</p>
        </div>
      )}
    </div>
  )

  // One id and `isActive` true give "Updating 1 room (activating)...". The count comes from the
  // variables of the running mutation, not from the current search, which may change meanwhile.
  function formatProgress(): string {
    // `variables` is undefined until the first call of `mutate`, so the defaults are needed for
    // the types.
    const { ids = [], isActive } = activate.variables ?? {}
    const action = isActive
      ? t('hotels.settings.activating', 'activating')
      : t('hotels.settings.deactivating', 'deactivating')
    const values = { count: ids.length, suffix: ids.length === 1 ? '' : 's', action }
    return t(
      'hotels.settings.bulkToggleInProgress',
      'Updating {{count}} room{{suffix}} ({{action}})...',
      values,
    )
  }
}

/**
 * The line break keeps a search text from matching across the end of the number and the start of
 * the name.
 */
function getSearchText({ number, name }: ExtensionLine): string {
  return `${number}\n${name}`
}
