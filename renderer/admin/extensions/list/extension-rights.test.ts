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
  ['nothing said', roles(), extension(ExtensionType.Line), true],
  ['a role for lines', roles(['Can_Edit_Lines_Group']), extension(ExtensionType.Line), true],
  ['a role for lines alone', roles(['Can_Edit_Lines_Group']), extension(ExtensionType.RingGroup), false],
  ['no such role', roles(['Office manager']), extension(ExtensionType.RingGroup), true],
  [
    'its own right before the role',
    roles(['can_edit_lines']),
    extension(ExtensionType.RingGroup, { can_update: true }),
    true,
  ],
  [
    'its permissions first',
    roles(),
    extension(ExtensionType.Line, { can_edit: true, permissions: { can_edit: false } }),
    false,
  ],
  ['a type that nobody edits', roles(), extension('ExtensionSystem'), false],
  ['no administrator', { ...roles(), roles: [] }, extension(ExtensionType.Line), false],
])('lets an extension be changed or not: %s', (_reason, user, entry, isAllowed) => {
  expect(canEdit(user, entry)).toBe(isAllowed)
})

it('leaves lines to staff, and what holds faxes or messages to its form', () => {
  expect(canDelete(roles(), extension(ExtensionType.Line))).toBe(false)
  expect(canDelete(staff, extension(ExtensionType.Line))).toBe(true)
  expect(canDelete(roles(), extension(ExtensionType.CallQueue))).toBe(true)
  expect(canDelete(staff, extension(ExtensionType.VirtualFax, { can_delete: true }))).toBe(false)
  expect(canDelete(staff, extension(ExtensionType.RingGroup, { can_delete: false }))).toBe(false)
})
