import { MapPin, Pencil, Plus, Trash2 } from 'lucide-react'
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useServerSideRecordList } from '@/core/cache/record-list'
import { paginatedLocationsQuery } from '@/core/records/locations'
import type { PbxLocation } from '@/core/service/pbx-locations'
import { useUserSession } from '@/core/session/use-user-session'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { VantriButton } from '@/ui/button/vantri-button'
import { type RecordColumn, RecordTable } from '@/ui/list/record-table'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { Text, TextVariant } from '@/ui/text/text'
import { DeleteLocationDialog, type LocationToDelete } from './delete-location-dialog'
import { formatEmergencyAddress } from './emergency-address'
import { LocationFormDialog } from './location-form-dialog'
import styles from './locations-page.module.css'

/** The page with the locations of the PBX and their emergency addresses. */
export function LocationsPage() {
  const pbxId = useUserSession(session => session.pbxId)
  return pbxId !== undefined && <Locations pbxId={pbxId} />
}

function Locations({ pbxId }: { pbxId: number }) {
  const { t } = useTranslation()
  const list = useServerSideRecordList({
    createQuery: query => paginatedLocationsQuery(pbxId, query),
    ordering: 'name',
  })
  const [edited, setEdited] = useState<PbxLocation | 'new'>()
  const [toDelete, setToDelete] = useState<LocationToDelete>()
  const columns = useMemo(
    (): RecordColumn<PbxLocation>[] => [
      {
        key: 'name',
        label: t('pbxLocations.column.name'),
        width: 'minmax(8rem, 1fr)',
        sortField: 'name',
        render: ({ name }) => <strong>{name}</strong>,
      },
      {
        key: 'extensions',
        label: t('pbxLocations.column.extensionCount'),
        width: '5.5rem',
        render: ({ extension_count }) => extension_count,
      },
      {
        key: 'number',
        label: t('pbxLocations.column.e911Number'),
        width: 'minmax(11rem, 1fr)',
        render: ({ phone_number: number }) =>
          number ? (
            number.number_for_display || number.number
          ) : (
            <em className={styles.missing}>{t('pbxLocations.notConfiguredE911Number')}</em>
          ),
      },
      {
        key: 'address',
        label: t('pbxLocations.column.e911Address'),
        width: 'minmax(12rem, 2fr)',
        render: ({ phone_number: number }) =>
          formatEmergencyAddress(number) || (
            <em className={styles.missing}>{t('pbxLocations.notConfiguredE911Address')}</em>
          ),
      },
      {
        key: 'actions',
        label: t('pbxLocations.column.actions'),
        width: '5rem',
        render: location => (
          <>
            <IconButton
              actionIcon={Pencil}
              variant={IconButtonVariant.Default_100}
              size="sm"
              tooltipText={t('pbxLocations.edit')}
              recordName={location.name}
              onClick={() => setEdited(location)}
            />
            <IconButton
              actionIcon={Trash2}
              variant={IconButtonVariant.Destructive_000}
              size="sm"
              tooltipText={t('pbxLocations.delete')}
              recordName={location.name}
              onClick={event => setToDelete({ location, button: event.currentTarget })}
            />
          </>
        ),
      },
    ],
    [t],
  )
  return (
    <>
      <RecordTable
        title={t('pbxLocations.header')}
        list={list}
        columns={columns}
        errorTitle={t('pbxLocations.loadError')}
        notice={<Text fontStyle={TextVariant.Small}>{t('pbxLocations.headerSubtext')}</Text>}
        search={{
          label: t('pbxLocations.searchPlaceholder'),
          placeholder: t('pbxLocations.searchPlaceholder'),
        }}
        actions={
          <VantriButton leftIcon={Plus} onClick={() => setEdited('new')}>
            {t('pbxLocations.addLocation')}
          </VantriButton>
        }
        emptyState={<EmptyState icon={<MapPin size={32} aria-hidden />} title={t('pbxLocations.empty')} />}
      />
      <LocationFormDialog pbxId={pbxId} edited={edited} onClose={() => setEdited(undefined)} />
      <DeleteLocationDialog pbxId={pbxId} target={toDelete} onClose={() => setToDelete(undefined)} />
    </>
  )
}
