/*
 * Checks which permissions each role type and the staff flag lead to, and that missing roles grant
 * nothing. The expected lists build on one another, from the restricted role up to staff.
 */
import { expect, it } from 'vitest'
import { getHotelPermissions, NO_HOTEL_PERMISSIONS } from './hotel-permissions'

const ROOM_PERMISSIONS = ['canViewDashboard', 'canViewQueues']
const FRONT_DESK_PERMISSIONS = [
  'canEditQueues',
  'canNewQueues',
  'canDeleteQueues',
  'canViewScheduler',
  'canEditScheduler',
]
const OFFICE_PERMISSIONS = ['canViewHistory', 'canViewSettings', 'canThumbDownloadSettings']

// The staff row has a limited role type, yet it expects everything an administrator gets, plus
// `canThumbDownloadQueues`, which no other row has.
it.each([
  ['Portal Restricted', false, ROOM_PERMISSIONS],
  ['Portal Unrestricted', false, [...ROOM_PERMISSIONS, ...FRONT_DESK_PERMISSIONS]],
  ['Senior Administrator', false, [...ROOM_PERMISSIONS, ...FRONT_DESK_PERMISSIONS, ...OFFICE_PERMISSIONS]],
  [
    'Portal Limited',
    true,
    [...ROOM_PERMISSIONS, ...FRONT_DESK_PERMISSIONS, ...OFFICE_PERMISSIONS, 'canThumbDownloadQueues'],
  ],
])('grants the right permissions to the role %s (staff: %s)', (type, is_staff, expected) => {
  const permissions = getHotelPermissions({
    roles: [{ name: 'person', type }],
    is_staff,
    is_superuser: false,
  })
  // Keeps the names of the granted permissions only. Comparing complete sorted lists makes an
  // unexpected grant fail just like a missing one.
  const granted = Object.entries(permissions).flatMap(([name, isGranted]) => (isGranted ? [name] : []))
  expect(granted.sort()).toEqual(expected.sort())
})

it('grants no permissions to users without known roles', () => {
  // `toBe` requires the shared constant itself, not an equal copy.
  expect(getHotelPermissions(undefined)).toBe(NO_HOTEL_PERMISSIONS)
  expect(Object.values(NO_HOTEL_PERMISSIONS)).not.toContain(true)
})
