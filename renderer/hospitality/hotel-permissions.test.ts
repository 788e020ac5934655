import { expect, it } from 'vitest'
import { getHotelPermissions, NO_HOTEL_PERMISSIONS } from './hotel-permissions'

const ROOMS = ['canViewDashboard', 'canViewQueues']
const DESK = ['canEditQueues', 'canNewQueues', 'canDeleteQueues', 'canViewScheduler', 'canEditScheduler']
const OFFICE = ['canViewHistory', 'canViewSettings', 'canThumbDownloadSettings']

it.each([
  ['Portal Restricted', false, ROOMS],
  ['Portal Unrestricted', false, [...ROOMS, ...DESK]],
  ['Senior Administrator', false, [...ROOMS, ...DESK, ...OFFICE]],
  ['Portal Limited', true, [...ROOMS, ...DESK, ...OFFICE, 'canThumbDownloadQueues']],
])('grants the right permissions to the role %s (staff: %s)', (type, is_staff, expected) => {
  const permissions = getHotelPermissions({
    roles: [{ name: 'person', type }],
    is_staff,
    is_superuser: false,
  })
  const granted = Object.entries(permissions).flatMap(([name, isGranted]) => (isGranted ? [name] : []))
  expect(granted.sort()).toEqual(expected.sort())
})

it('grants no permissions to users without known roles', () => {
  expect(getHotelPermissions(undefined)).toBe(NO_HOTEL_PERMISSIONS)
  expect(Object.values(NO_HOTEL_PERMISSIONS)).not.toContain(true)
})
