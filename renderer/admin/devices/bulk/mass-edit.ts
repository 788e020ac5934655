import type { ParseKeys } from 'i18next'
import { TIME_ZONE_OPTIONS } from '@/core/formats/time-zones'
import type { DeviceMassEditEntry } from '@/core/service/devices'

type Field = keyof Omit<DeviceMassEditEntry, 'id'>
type Changes = Omit<DeviceMassEditEntry, 'id'>

interface FieldOption {
  /** A translation key, or the text itself. */
  content: string
  change: Changes
}

const option = (content: ParseKeys, change: Changes): FieldOption => ({ content, change })

/** The settings that can be changed for several phones at once, with their options. */
export const DEVICE_MASS_EDIT_FIELDS: { name: Field; label: ParseKeys; options: FieldOption[] }[] = [
  {
    name: 'transport',
    label: 'devices.massEdit.transport',
    options: [
      option('devices.options.transportUdp', { transport: 'UDP' }),
      option('devices.options.transportTcp', { transport: 'TCP' }),
      option('devices.options.transportTls', { transport: 'TLS' }),
    ],
  },
  {
    name: 'nat_method',
    label: 'devices.massEdit.natTraversal',
    options: [
      option('devices.options.natNormal', { nat_method: false }),
      option('devices.options.natStun', { nat_method: true }),
    ],
  },
  {
    name: 'jitter',
    label: 'devices.massEdit.jitter',
    options: [
      option('devices.options.jitterNormal', { jitter: 'normal' }),
      option('devices.options.jitterLow', { jitter: 'low' }),
      option('devices.options.jitterHigh', { jitter: 'high' }),
    ],
  },
  {
    name: 'time_zone',
    label: 'devices.massEdit.timeZone',
    options: TIME_ZONE_OPTIONS.map(({ value, content }) => ({ content, change: { time_zone: value } })),
  },
  {
    name: 'dst_enable',
    label: 'devices.massEdit.daylightSaving',
    options: [
      option('devices.common.yes', { dst_enable: true }),
      option('devices.common.no', { dst_enable: false }),
    ],
  },
  {
    name: 'allow_provision_retrieval',
    label: 'devices.massEdit.allowProvisioning',
    options: [
      option('devices.common.yes', { allow_provision_retrieval: true }),
      option('devices.common.no', { allow_provision_retrieval: false }),
    ],
  },
  {
    name: 'server_group_host',
    label: 'devices.massEdit.serverGroupHost',
    options: [
      option('devices.options.serverGroupPrimary', { server_group_host: 'primary' }),
      option('devices.options.serverGroupSecondary', { server_group_host: 'secondary' }),
    ],
  },
]
