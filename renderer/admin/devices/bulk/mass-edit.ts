import type { ParseKeys } from 'i18next'
import { TIME_ZONE_OPTIONS } from '@/core/formats/time-zones'
import type { DeviceMassEditEntry } from '@/core/service/devices'

type Field = keyof Omit<DeviceMassEditEntry, 'id'>
type Changes = Omit<DeviceMassEditEntry, 'id'>

interface Choice {
  /** A translation key, or the text itself. */
  content: string
  change: Changes
}

const choice = (content: ParseKeys, change: Changes): Choice => ({ content, change })

/** The settings that can be changed for several phones at once, with their options. */
export const DEVICE_MASS_EDIT_FIELDS: { name: Field; label: ParseKeys; choices: Choice[] }[] = [
  {
    name: 'transport',
    label: 'devices.massEdit.transport',
    choices: [
      choice('devices.options.transportUdp', { transport: 'UDP' }),
      choice('devices.options.transportTcp', { transport: 'TCP' }),
      choice('devices.options.transportTls', { transport: 'TLS' }),
    ],
  },
  {
    name: 'nat_method',
    label: 'devices.massEdit.natTraversal',
    choices: [
      choice('devices.options.natNormal', { nat_method: false }),
      choice('devices.options.natStun', { nat_method: true }),
    ],
  },
  {
    name: 'jitter',
    label: 'devices.massEdit.jitter',
    choices: [
      choice('devices.options.jitterNormal', { jitter: 'normal' }),
      choice('devices.options.jitterLow', { jitter: 'low' }),
      choice('devices.options.jitterHigh', { jitter: 'high' }),
    ],
  },
  {
    name: 'time_zone',
    label: 'devices.massEdit.timeZone',
    choices: TIME_ZONE_OPTIONS.map(({ value, content }) => ({ content, change: { time_zone: value } })),
  },
  {
    name: 'dst_enable',
    label: 'devices.massEdit.daylightSaving',
    choices: [
      choice('devices.common.yes', { dst_enable: true }),
      choice('devices.common.no', { dst_enable: false }),
    ],
  },
  {
    name: 'allow_provision_retrieval',
    label: 'devices.massEdit.allowProvisioning',
    choices: [
      choice('devices.common.yes', { allow_provision_retrieval: true }),
      choice('devices.common.no', { allow_provision_retrieval: false }),
    ],
  },
  {
    name: 'server_group_host',
    label: 'devices.massEdit.serverGroupHost',
    choices: [
      choice('devices.options.serverGroupPrimary', { server_group_host: 'primary' }),
      choice('devices.options.serverGroupSecondary', { server_group_host: 'secondary' }),
    ],
  },
]
