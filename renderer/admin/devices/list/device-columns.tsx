import type { TFunction } from 'i18next'
import { generatePath, Link } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import type { Device } from '@/core/service/devices'
import { formatDate, formatDateTime } from '@/core/texts/moments'
import { StatusBadge } from '@/ui/badge/status-badge'
import type { RecordColumn } from '@/ui/list/record-table'
import type { AccentColorName } from '@/ui/theme/themes'
import { formatMacAddress } from '../mac-address'
import type { DeviceToDelete } from './delete-device-dialog'
import styles from './device-columns.module.css'
import { DeviceMenu } from './device-menu'

interface ColumnOptions {
  t: TFunction
  isStaff: boolean
  onClone: (device: Device) => void
  onDelete: (device: DeviceToDelete) => void
}

export function createDeviceColumns({
  t,
  isStaff,
  onClone,
  onDelete,
}: ColumnOptions): RecordColumn<Device>[] {
  return [
    {
      key: 'name',
      label: t('devices.list.columnName'),
      width: 'minmax(9rem, 1.3fr)',
      sortField: 'station_label',
      render: ({ id, station_label: label }) => (
        <Link
          to={generatePath(AppRoute.DEVICE_EDIT, { deviceId: String(id) })}
          aria-label={t('devices.row.editDevice', { name: label })}
        >
          {label || '—'}
        </Link>
      ),
    },
    {
      key: 'extension',
      label: t('devices.list.columnPrimaryExt'),
      width: '6.5rem',
      sortField: 'primary_extension_number',
      render: device => device.primary_extension?.number || '—',
    },
    {
      key: 'user',
      label: t('devices.list.columnUser'),
      width: 'minmax(8rem, 1fr)',
      sortField: 'assigned_user__last_name',
      render: device => device.assigned_user?.full_name || '—',
    },
    {
      key: 'model',
      label: t('devices.list.columnModel'),
      width: 'minmax(6.5rem, 0.8fr)',
      sortField: 'device_model__name',
      render: device => <Model t={t} device={device} />,
    },
    {
      key: 'mac',
      label: t('devices.list.columnMacAddress'),
      width: '9.5rem',
      sortField: 'device_mac_address',
      render: device => (
        <span className={styles.code}>{formatMacAddress(device.device_mac_address) || '—'}</span>
      ),
    },
    {
      key: 'firmware',
      label: t('devices.list.columnFirmware'),
      width: 'minmax(6.5rem, 0.8fr)',
      render: device => formatFirmware(t, device),
    },
    {
      key: 'warranty',
      label: t('devices.list.columnWarranty'),
      width: '7rem',
      render: ({ warranty_expires_at: end }) => (
        <div className={styles.cell}>
          {formatDate(end)}
          <Warranty t={t} end={end} />
        </div>
      ),
    },
    {
      key: 'lastCheckIn',
      label: t('devices.list.columnLastCheckIn'),
      width: 'minmax(9rem, 1fr)',
      sortField: 'last_provisioned_time',
      render: ({ last_provisioned_time: time, last_provisioned_from: source }) => (
        <div className={styles.cell}>
          {formatDateTime(time)}
          {source && <span className={styles.muted}>{t('devices.row.fromSource', { source })}</span>}
        </div>
      ),
    },
    {
      key: 'created',
      label: t('devices.list.columnInitializedOn'),
      width: '7rem',
      sortField: 'created_at',
      render: ({ created_at }) => formatDate(created_at),
    },
    {
      key: 'configuration',
      label: t('devices.list.columnConfiguration'),
      width: 'minmax(8rem, 1fr)',
      render: device => <Configuration t={t} device={device} isStaff={isStaff} />,
    },
    {
      key: 'actions',
      label: t('devices.list.columnActions'),
      width: '4.5rem',
      render: device =>
        device.pbx_active === false ? (
          '—'
        ) : (
          <DeviceMenu device={device} isStaff={isStaff} onClone={onClone} onDelete={onDelete} />
        ),
    },
  ]
}

interface CellProps {
  t: TFunction
  device: Device
}

/** Shows the stored model, and the reported one if another phone was plugged in. */
function Model({ t, device }: CellProps) {
  const name = device.device_model_name || t('devices.row.modelFallback', { id: device.device_model })
  const reported = device.self_reported_model?.trim()
  return (
    <div className={styles.cell}>
      {name}
      {reported && reported !== name && (
        <Badge label={t('devices.row.reportsModel', { model: reported })} palette="orange" />
      )}
    </div>
  )
}

function formatFirmware(t: TFunction, device: Device): string {
  const reported = device.self_reported_firmware_version?.trim() || t('devices.row.firmwareUnknown')
  const desired = device.desired_firmware_version?.trim()
  if (!desired || desired === reported) return reported
  return `${reported} ${t('devices.row.desiredFirmware', { version: desired })}`
}

function Warranty({ t, end }: { t: TFunction; end: string | null }) {
  if (!end) return <Badge label={t('devices.row.warrantyUnknown')} />
  return new Date(`${end.slice(0, 10)}T00:00`).getTime() > Date.now() ? (
    <Badge label={t('devices.row.warrantyInWarranty')} palette="green" />
  ) : (
    <Badge label={t('devices.row.warrantyExpired')} palette="red" />
  )
}

function Configuration({ t, device, isStaff }: CellProps & { isStaff: boolean }) {
  const isProvisioned = device.allow_provision_retrieval
  return (
    <div className={styles.badges}>
      {device.has_new_config && isProvisioned && (
        <Badge label={t('devices.row.changesPending')} palette="orange" />
      )}
      <Badge label={device.transport || 'UDP'} />
      {device.sidecar_enabled && <Badge label={t('devices.row.sidecar')} />}
      {isProvisioned === false && <Badge label={t('devices.row.noProv')} palette="orange" />}
      {isStaff && device.source && <Badge label={device.source} />}
    </div>
  )
}

function Badge({ label, palette = 'gray' }: { label: string; palette?: AccentColorName }) {
  return <StatusBadge status={label} config={{}} fallback={{ label, colorPalette: palette }} />
}
