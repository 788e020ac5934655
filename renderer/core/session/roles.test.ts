import { act, renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { expect, it } from 'vitest'
import { getRoleInfo, hasAdminRoleName, hasRole, isStaffOrSuperuser, isSuperuser } from './roles'
import { useHasRole } from './use-has-role'
import { userSessionDataAtom } from './user-session-record'

const withRole = (name: string, type = '') => ({
  roles: [{ name, type }],
  is_superuser: false,
  is_staff: false,
})

it.each([
  ['super_user', '', 'super', null],
  ['vantri', '', 'senior', null],
  [' Admin ', '', 'admin', null],
  ['lead', 'Senior Administrator', 'senior', null],
  ['lead', 'PBX Super Administrator', 'super', null],
  ['lead', 'Billing Administrator', 'admin', null],
  ['desk', 'Portal Unrestricted', null, 'unrestricted'],
  ['desk', 'Portal Restricted', null, 'restricted'],
  ['pbx_admin', 'Custom', null, null],
])('reads the levels of the role "%s" of type "%s"', (name, type, administratorLevel, portalLevel) => {
  expect(getRoleInfo(withRole(name, type))).toMatchObject({ administratorLevel, portalLevel })
})

it('includes lower levels in higher ones, and grants all levels to staff of the service', () => {
  const senior = withRole('lead', 'Senior Administrator')
  const clerk = withRole('desk', 'Portal Restricted')
  const levels = ['limited', 'restricted', 'unrestricted', 'admin', 'senior', 'super'] as const
  const allowed = (roles: Parameters<typeof hasRole>[0]) => levels.filter(level => hasRole(roles, level))
  expect(allowed(clerk)).toEqual(['limited', 'restricted'])
  expect(allowed(senior)).toEqual(levels.slice(0, 5))
  expect(allowed({ ...clerk, is_staff: true })).toEqual(levels)
  expect(allowed({ ...clerk, is_superuser: true })).toEqual(levels)
  expect(allowed(undefined)).toEqual([])
  // An unknown level from a newer release of the service.
  expect(Reflect.apply(hasRole, undefined, [senior, 'owner'])).toBe(false)
})

it('finds administrator roles by a part of their name', () => {
  expect(hasAdminRoleName(withRole('pbx_admin'))).toBe(true)
  expect(hasAdminRoleName(withRole('Admin'))).toBe(false)
  expect(hasAdminRoleName({ roles: [], is_superuser: true, is_staff: false })).toBe(true)
  expect(hasAdminRoleName(undefined)).toBe(false)
})

it('distinguishes staff from superusers', () => {
  const staff = { ...withRole('desk'), is_staff: true }
  const superuser = { ...withRole('desk'), is_superuser: true }
  const people = [undefined, withRole('admin'), staff, superuser]
  expect(people.map(isStaffOrSuperuser)).toEqual([false, false, true, true])
  expect(people.map(isSuperuser)).toEqual([false, false, false, true])
})

it('checks the roles of the signed-in user', () => {
  const { result } = renderHook(() => useHasRole())
  expect(result.current('limited')).toBe(false)
  const userRoles = withRole('lead', 'Senior Administrator')
  act(() => getDefaultStore().set(userSessionDataAtom, { pbxId: 7, userRoles }))
  expect([result.current('senior'), result.current('super')]).toEqual([true, false])
})
