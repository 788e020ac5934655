import { useQuery } from '@tanstack/react-query'
import { Phone, Plus } from 'lucide-react'
import { useCallback, useEffect, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { generatePath, useNavigate } from 'react-router'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { useServerSideRecordList } from '@/core/cache/record-list'
import { AppRoute } from '@/core/page/app-route'
import type { Device, DeviceFilter } from '@/core/service/devices'
import { isStaffOrSuperuser } from '@/core/session/roles'
import { useUserSession } from '@/core/session/use-user-session'
import { formatCount } from '@/core/texts/counts'
import { VantriButton } from '@/ui/button/vantri-button'
import { RecordTable } from '@/ui/list/record-table'
import { useRowSelection } from '@/ui/list/row-selection'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { DeviceBulkActionsMenu } from '../bulk/bulk-actions'
import { DeviceCloneDialog } from '../clone/device-clone-dialog'
import { deviceModelsQuery, paginatedDevicesQuery } from '../device-queries'
import { DeleteDeviceDialog, type DeviceToDelete } from './delete-device-dialog'
import { createDeviceColumns } from './device-columns'
import { countDeviceFilters, DeviceFilterSheet } from './device-filter-sheet'

const PAGE_SIZES = [25, 50, 100, 250, 500]

export function DevicesList({ pbxId }: { pbxId: number }) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const isStaff = useUserSession(session => isStaffOrSuperuser(session.userRoles))
  const [filter, setFilter] = useState<DeviceFilter>({})
  const [isFiltering, setIsFiltering] = useState(false)
  const [toDelete, setToDelete] = useState<DeviceToDelete>()
  const [toClone, setToClone] = useState<Device>()
  const [isCloning, setIsCloning] = useState(false)
  const list = useServerSideRecordList({
    createQuery: query => paginatedDevicesQuery(pbxId, { ...query, ...filter }),
  })
  const { rows, total } = list
  // Preloads the models for the filter. Its first fields need them, and the first field gets the focus on opening.
  useQuery({ ...deviceModelsQuery(), enabled: rows !== undefined })

  const selectedRows = useRowSelection<Device>()
  useEffect(() => {
    // Phones that are no longer visible are deselected, so that an action can't change them.
    if (rows) selectedRows.retain(({ id }) => rows.some(row => row.id === id))
  }, [rows, selectedRows])
  const describeRow = useCallback(
    ({ station_label }: Device) => t('devices.row.selectDevice', { name: station_label }),
    [t],
  )

  const columns = useMemo(() => {
    const startCloning = (device: Device) => {
      setToClone(device)
      setIsCloning(true)
    }
    return createDeviceColumns({ t, isStaff, onClone: startCloning, onDelete: setToDelete })
  }, [t, isStaff])
  return (
    <>
      <RecordTable
        title={t('devices.list.heading')}
        list={list}
        columns={columns}
        search={{
          label: t('devices.list.searchPlaceholder'),
          placeholder: t('devices.list.searchPlaceholder'),
        }}
        filter={{
          label: t('devices.filters.toggleFilters'),
          count: countDeviceFilters(filter),
          isOpen: isFiltering,
          onToggle: () => setIsFiltering(isOpen => !isOpen),
        }}
        selection={{
          rows: selectedRows,
          pageLabel: t('devices.list.selectAllDevices'),
          getRowLabel: describeRow,
        }}
        actions={
          <>
            <DeviceBulkActionsMenu
              pbxId={pbxId}
              isStaff={isStaff}
              selection={selectedRows}
              isHidden={total === 0}
            />
            {isStaff && (
              <VantriButton leftIcon={Plus} onClick={() => navigate(AppRoute.DEVICE_NEW)}>
                {t('devices.list.addDevice')}
              </VantriButton>
            )}
          </>
        }
        errorTitle={t('devices.list.failedToLoad')}
        noResults={
          <EmptyState icon={<Phone size={32} aria-hidden />} title={t('devices.list.noMatchingDevices')} />
        }
        emptyState={
          <EmptyState
            icon={<Phone size={32} aria-hidden />}
            title={t('devices.row.noDevices')}
            description={t('devices.row.noDevicesDescription')}
          />
        }
        paginationTexts="devices.pagination"
        pageSizes={PAGE_SIZES}
        showAllOption
        showRecordRange={false}
        summary={
          <span>
            {t('devices.pagination.totalCount', { count: total, replace: { count: formatCount(total) } })}
          </span>
        }
      />
      <DeviceFilterSheet
        open={isFiltering}
        filter={filter}
        onApply={setFilter}
        onClose={() => setIsFiltering(false)}
      />
      <DeviceCloneDialog
        pbxId={pbxId}
        isOpen={isCloning}
        sourceDevice={toClone}
        onClose={() => setIsCloning(false)}
        onSuccess={id => {
          showSuccessToast({ message: t('devices.toast.deviceCloned') })
          void navigate(generatePath(AppRoute.DEVICE_EDIT, { deviceId: String(id) }))
        }}
        onError={failure =>
          showApiErrorToast(failure, {
            title: t('devices.toast.cloneFailed'),
            defaultDescription: t('devices.toast.cloneFailedDescription'),
          })
        }
      />
      <DeleteDeviceDialog pbxId={pbxId} device={toDelete} onClose={() => setToDelete(undefined)} />
    </>
  )
}
