import { expect, it } from 'vitest'
import { getRoleInfo, hasAdminRoleName, hasRole } from './roles'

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

it('lets a higher level do what a lower one may, and the service staff do everything', () => {
  const senior = withRole('lead', 'Senior Administrator')
  const clerk = withRole('desk', 'Portal Restricted')
  const levels = ['limited', 'restricted', 'unrestricted', 'admin', 'senior', 'super'] as const
  const allowed = (roles: Parameters<typeof hasRole>[0]) => levels.filter(level => hasRole(roles, level))
  expect(allowed(clerk)).toEqual(['limited', 'restricted'])
  expect(allowed(senior)).toEqual(levels.slice(0, 5))
  expect(allowed({ ...clerk, is_staff: true })).toEqual(levels)
  expect(allowed({ ...clerk, is_superuser: true })).toEqual(levels)
  expect(allowed(undefined)).toEqual([])
})

it('opens the administration views by the name of a role alone', () => {
  expect(hasAdminRoleName(withRole('pbx_admin'))).toBe(true)
  expect(hasAdminRoleName(withRole('Admin'))).toBe(false)
  expect(hasAdminRoleName({ roles: [], is_superuser: true, is_staff: false })).toBe(true)
  expect(hasAdminRoleName(undefined)).toBe(false)
})
