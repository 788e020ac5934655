import { expect, it } from 'vitest'
import type { DeviceModel } from '../device-queries'
import { getKeyPageCountOptions, getPhoneKeyCount } from './device-model-rules'
import { getAssignableUsers } from './device-owner-rules'
import {
  type DeviceFieldValues,
  type NormalizedDeviceFieldValues,
  toDeviceFieldValues,
} from './device-values'
import { getChangesAfterOwnerSelection, normalizeDeviceFieldValues } from './normalize-device'

const ADA = 1
const BEN = 2
const CAROL = 3
const line = (id: number, number: string, userId?: number) => ({ id, number, name: '', userId })
const records = {
  isNewDevice: true,
  users: [
    { id: ADA, full_name: 'Ada Bakker' },
    { id: BEN, full_name: 'Ben Ito' },
    { id: CAROL, full_name: 'Carol Diaz' },
  ].map(user => ({ ...user, username: undefined })),
  lines: [line(12, '212', ADA), line(11, '211', ADA), line(21, '221', BEN)],
  deletedExtensionIds: new Set<number>(),
  directories: [
    { id: 7, name: 'Everybody' },
    { id: 8, name: 'Ward' },
  ],
  models: [
    toModel(1, { name: 'Small', dss_key_count: 4 }),
    toModel(2, {
      name: 'Pages',
      pages: 2,
      buttons_per_page: 9,
      sidecar_supported: true,
      supports_wifi: true,
      supports_acoustic_shield: true,
    }),
    toModel(49, { name: 'AX-83 H', supports_wifi: true }),
  ],
}

function toModel(id: number, rest: Partial<DeviceModel> & { name: string }): DeviceModel {
  return {
    id,
    manufacturer_id: 0,
    manufacturer_name: '',
    dss_key_count: undefined,
    sidecar_supported: false,
    supports_wifi: false,
    supports_acoustic_shield: false,
    supports_nat: true,
    ...rest,
  }
}

const normalize = (values: Partial<DeviceFieldValues>, context = records) =>
  normalizeDeviceFieldValues({ ...toDeviceFieldValues(undefined, 'America/New_York'), ...values }, context)

it('gives a new phone the first line of its user and a name from both, unless the user enters a name', () => {
  let changes: Partial<DeviceFieldValues> = {}
  const selectOwner = (
    change: Parameters<typeof getChangesAfterOwnerSelection>[0],
  ): NormalizedDeviceFieldValues => {
    changes = { ...changes, ...getChangesAfterOwnerSelection(change, normalize(changes), records) }
    return normalize(changes)
  }
  expect(normalize({})).toMatchObject({ corporate_directory: 7, time_zone: 'Eastern Time (US & Canada)' })
  expect(selectOwner({ assigned_user: ADA })).toMatchObject({
    primary_extension: 12,
    station_label: 'Ada Bakker - 212',
  })
  expect(selectOwner({ primary_extension: 11 }).station_label).toBe('Ada Bakker - 211')
  expect(selectOwner({ assigned_user: CAROL })).toMatchObject({
    primary_extension: '',
    station_label: 'Carol Diaz',
  })
  changes.station_label = 'Front desk'
  expect(selectOwner({ assigned_user: BEN })).toMatchObject({
    primary_extension: 21,
    station_label: 'Front desk',
  })
  changes.station_label = ' '
  expect(selectOwner({ assigned_user: ADA }).station_label).toBe('Ada Bakker - 212')
})

it.each([
  ['a user', { assigned_user: ADA, primary_extension: 11 }],
  ['a user with the line of another one', { assigned_user: ADA, primary_extension: 21 }],
  ['a line without a user', { assigned_user: '' as const, primary_extension: 12 }],
])('gives a phone its line back when its stored owner is selected again: %s', (_what, stored) => {
  let changes: Partial<DeviceFieldValues> = stored
  for (const assigned_user of [BEN, stored.assigned_user]) {
    const change = getChangesAfterOwnerSelection({ assigned_user }, normalize(changes), records, stored)
    changes = { ...changes, ...change }
  }
  expect(changes).toMatchObject(stored)
})

it('replaces the line of a phone only if it was deleted', () => {
  const stored = { assigned_user: ADA, primary_extension: 21 }
  expect(normalize(stored).primary_extension).toBe(21)
  expect(normalize({ ...stored, primary_extension: 99 }).primary_extension).toBe(99)
  expect(normalize(stored, { ...records, deletedExtensionIds: new Set([21]) }).primary_extension).toBe(12)
})

it('offers the users who have a line, and the current user of the phone', () => {
  const getUserIds = (ownerId?: number, lines = records.lines) =>
    getAssignableUsers({ ...records, lines }, ownerId).map(({ id }) => id)
  expect(getUserIds()).toEqual([ADA, BEN])
  expect(getUserIds(CAROL)).toEqual([ADA, BEN, CAROL])
  expect(getUserIds(undefined, [line(11, '211')])).toEqual([ADA, BEN, CAROL])
})

it('turns off unsupported features only if the model is known', () => {
  const stored = {
    device_model: 2,
    pages: 3,
    sidecar_enabled: true,
    nat_method: true,
    wifi_enabled: true,
    wifi_network_ssid: 'Ward',
    acoustic_shield_enabled: true,
  } as const
  expect(normalize(stored, { ...records, models: [] })).toMatchObject(stored)
  expect(getPhoneKeyCount(undefined, 3)).toBeUndefined()
  expect(normalize(stored)).toMatchObject(stored)
  expect(getKeyPageCountOptions(records.models[1], 3)).toEqual([1, 2, 3])
  expect(getPhoneKeyCount(records.models[1], 3)).toBe(27)
  expect(normalize({ ...stored, device_model: 1 })).toMatchObject({
    pages: '',
    sidecar_enabled: false,
    nat_method: true,
    wifi_enabled: false,
    wifi_network_ssid: '',
    acoustic_shield_enabled: false,
  })
})

it('turns Wi-Fi on for a model without a cable', () => {
  expect(normalize({ device_model: 49 }).wifi_enabled).toBe(true)
  expect(normalize({ device_model: 49 }, { ...records, models: [] }).wifi_enabled).toBe(true)
})
