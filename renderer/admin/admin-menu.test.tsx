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

function renderMenu(type: string, rest: Partial<UserRoles> = {}) {
  const userRoles = { roles: [{ name: 'person', type }], is_staff: false, is_superuser: false, ...rest }
  getDefaultStore().set(userSessionDataAtom, { userRoles })
  return renderHook(useAdminMenu).result
}

it.each<{ type: string; rest?: Partial<UserRoles>; shown: string[]; hidden: string[] }>([
  { type: 'Portal Unrestricted', shown: [], hidden: ['devices', 'users', 'pbx-settings'] },
  { type: 'Administrator', shown: ['devices', 'messaging-groups'], hidden: ['users', 'pbx-settings'] },
  { type: 'Senior Administrator', shown: ['devices', 'users', 'user-groups'], hidden: ['pbx-settings'] },
  {
    type: 'Portal Limited',
    rest: { is_staff: true },
    shown: ['devices', 'users', 'pbx-settings'],
    hidden: [],
  },
])('shows $shown, but not $hidden, to the role $type $rest', ({ type, rest, shown, hidden }) => {
  const { adminMenuItems, hasAdminItems } = renderMenu(type, rest).current
  const sections: string[] = adminMenuItems.map(item => item.value)
  expect(sections).toEqual(expect.arrayContaining(shown))
  expect(sections.filter(section => hidden.includes(section))).toEqual([])
  expect(hasAdminItems).toBe(shown.length > 0)
})

it('sorts the sections by their translated labels, with those for developers in a separate group', async () => {
  const menu = renderMenu('Administrator')
  const labels = () => menu.current.adminMenuGroups.map(group => group.items.map(item => item.label))
  expect(labels()[0]).toEqual(labels()[0]?.toSorted((one, other) => one.localeCompare(other)))
  appI18n.addResource('xx', 'translation', 'nav.soundClips', 'Audio')
  await act(() => appI18n.changeLanguage('xx'))
  expect(labels()).toEqual([expect.arrayContaining(['Devices']), ['API Access']])
  expect(labels()[0]?.[0]).toBe('Audio')
  appI18n.removeResourceBundle('xx', 'translation')
})
