import { expect, it } from 'vitest'
import { ExtensionType } from '@/core/service/extension-records'
import type { Extension } from '@/core/service/extensions'
import { canDelete, canEdit } from './extension-rights'

const extension = (type: string, rest: Partial<Extension> = {}): Extension => ({
  id: 1,
  uuid: 'a',
  number: '101',
  name: 'Desk',
  type,
  ...rest,
})
const admin = { name: 'admin', type: 'Administrator' }
const roles = (names: string[] = [], rest = {}) => ({
  is_staff: false,
  is_superuser: false,
  roles: [admin, ...names.map(name => ({ name, type: '' }))],
  ...rest,
})
const staff = roles([], { is_staff: true })

it.each([
  ['no rights are set', roles(), extension(ExtensionType.Line), true],
  ['a role for lines', roles(['Can_Edit_Lines_Group']), extension(ExtensionType.Line), true],
  ['a role only for lines', roles(['Can_Edit_Lines_Group']), extension(ExtensionType.RingGroup), false],
  [
    'a role that is not about extensions',
    roles(['Office manager']),
    extension(ExtensionType.RingGroup),
    true,
  ],
  [
    'the right of the extension before the role',
    roles(['can_edit_lines']),
    extension(ExtensionType.RingGroup, { can_update: true }),
    true,
  ],
  [
    'the permissions of the extension first',
    roles(),
    extension(ExtensionType.Line, { can_edit: true, permissions: { can_edit: false } }),
    false,
  ],
  ['an internal type', roles(), extension('ExtensionSystem'), false],
  ['no administrator', { ...roles(), roles: [] }, extension(ExtensionType.Line), false],
])('decides whether an extension can be edited: %s', (_reason, user, entry, isAllowed) => {
  expect(canEdit(user, entry)).toBe(isAllowed)
})

it('lets only staff delete lines, and never offers to delete what contains faxes or messages', () => {
  expect(canDelete(roles(), extension(ExtensionType.Line))).toBe(false)
  expect(canDelete(staff, extension(ExtensionType.Line))).toBe(true)
  expect(canDelete(roles(), extension(ExtensionType.CallQueue))).toBe(true)
  expect(canDelete(staff, extension(ExtensionType.VirtualFax, { can_delete: true }))).toBe(false)
  expect(canDelete(staff, extension(ExtensionType.RingGroup, { can_delete: false }))).toBe(false)
})
