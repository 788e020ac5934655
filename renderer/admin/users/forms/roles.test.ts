/*
 * Checks how differently named role records map to the fixed role names, and which record's id an
 * option gets. The functions are pure, so the cases need no setup.
 */
import { expect, it } from 'vitest'
import { findAssignedRoleOption, findRoleNameByLabels, getUserRoleOptions } from './roles'

// "The Super Administrator of all" also fits the last, general pattern, so that row depends on the
// pattern order. "pbx_admin" fits none, because `admin` must be the whole label.
it.each([
  [['Internal Administrator'], 'Senior Administrator'],
  [['clerk', ' portal limited '], 'Portal Limited'],
  [['The Super Administrator of all'], 'Super Administrator'],
  [['vantri'], 'Senior Administrator'],
  [['admin of Portal Unrestricted'], 'Portal Unrestricted'],
  [['pbx administrator'], 'Administrator'],
  [['pbx_admin', undefined, ''], undefined],
])('recognizes %j as %s', (labels, name) => expect(findRoleNameByLabels(labels)).toBe(name))

/**
 * Recognized only by a pattern, so `plain`, whose name matches exactly, wins in either order.
 */
const longNamed = { id: 1, name: 'PBX administrator' }
const plain = { id: 2, name: 'Administrator' }
const typed = { id: 3, name: 'night', type: 'Administrator' }

it('lists each role once, with the record that the user has, or else the one with the same name', () => {
  expect(getUserRoleOptions([longNamed, plain])).toEqual([{ id: 2, name: 'Administrator' }])
  expect(getUserRoleOptions([plain, longNamed])).toEqual([{ id: 2, name: 'Administrator' }])
  // Equals `typed` in both name and type, so id 3 replaces the better named id 2.
  const assignedRoles = [{ name: 'night', type: 'Administrator' }]
  expect(getUserRoleOptions([plain, longNamed, typed], assignedRoles)).toEqual([
    { id: 3, name: 'Administrator' },
  ])
})

it('finds the option for the role of a user, and none for an unknown role', () => {
  const options = getUserRoleOptions([plain])
  expect(findAssignedRoleOption(options, [], 'admin')?.id).toBe(2)
  // "senior" alone is not recognized, so the account's role decides.
  expect(findAssignedRoleOption(options, [{ name: 'senior', type: '' }], 'Administrator')?.id).toBe(2)
  // The assigned role is recognized and takes precedence over the account's role, but `options`
  // has no entry for it.
  expect(
    findAssignedRoleOption(options, [{ name: '', type: 'Senior Administrator' }], 'Administrator'),
  ).toBeUndefined()
  expect(findAssignedRoleOption(options, [{ name: 'clerk', type: 'Fax clerk' }], 'Fax clerk')).toBeUndefined()
})
