import { act, renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { afterEach, expect, it } from 'vitest'
import type { UserRoles } from '@/core/service/users'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { appI18n } from '@/core/texts/app-i18n'
import { useAdminMenu } from './admin-menu'

afterEach(async () => {
  getDefaultStore().set(userSessionDataAtom, {})
  await appI18n.changeLanguage('en')
})

function showMenu(type: string, rest: Partial<UserRoles> = {}) {
  const userRoles = { roles: [{ name: 'person', type }], is_staff: false, is_superuser: false, ...rest }
  getDefaultStore().set(userSessionDataAtom, { userRoles })
  return renderHook(useAdminMenu).result
}

it.each([
  ['Portal Unrestricted', {}, 0, []],
  ['Administrator', {}, 12, ['messaging-groups']],
  ['Senior Administrator', {}, 14, ['messaging-groups', 'users', 'user-groups']],
  ['Portal Limited', { is_staff: true }, 15, ['pbx-settings']],
])('shows a %s %o %i sections, with %s', (type, rest, count, sections) => {
  const { adminMenuItems, hasAdminItems } = showMenu(type, rest).current
  expect([adminMenuItems.length, hasAdminItems]).toEqual([count, count > 0])
  expect(adminMenuItems.map(item => item.value)).toEqual(expect.arrayContaining(sections))
})

it('sorts the sections as they are called, and leaves those for developers apart', async () => {
  const menu = showMenu('Administrator')
  const labels = () => menu.current.adminMenuGroups.map(group => group.items.map(item => item.label))
  expect(labels()[0]?.slice(0, 2)).toEqual(['Devices', 'Extensions'])
  appI18n.addResource('xx', 'translation', 'nav.soundClips', 'Audio')
  await act(() => appI18n.changeLanguage('xx'))
  expect(labels()).toEqual([expect.arrayContaining(['Devices']), ['API Access']])
  expect(labels()[0]?.[0]).toBe('Audio')
  appI18n.removeResourceBundle('xx', 'translation')
})
