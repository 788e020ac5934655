// Decides which extensions the user can edit and delete. Missing rights count as granted, and the service decides.
import { ExtensionType } from '@/core/service/extension-records'
import type { Extension } from '@/core/service/extensions'
import type { UserRoles } from '@/core/service/users'
import { hasRole, isStaffOrSuperuser } from '@/core/session/roles'

/** Roles that allow editing only one type of extension. */
const EDIT_ROLES = new Map<string, string>([
  [ExtensionType.Line, 'can_edit_lines'],
  [ExtensionType.RingGroup, 'can_edit_ringgroups'],
  [ExtensionType.VirtualFax, 'can_edit_virtualfax'],
  [ExtensionType.ConferenceRoom, 'can_edit_conferencing'],
  [ExtensionType.Switchboard, 'can_edit_switchboard'],
  [ExtensionType.SharedVoicemail, 'can_edit_sharedvoicemail'],
  [ExtensionType.CallQueue, 'can_edit_callqueues'],
])

/** Types that contain faxes or messages. The list doesn't offer to delete them. */
const TYPES_WITHOUT_DELETION: readonly string[] = [ExtensionType.VirtualFax, ExtensionType.SharedVoicemail]

export function canEdit(roles: UserRoles | undefined, extension: Extension): boolean {
  const { permissions, can_edit, can_update, type } = extension
  return (
    hasRole(roles, 'admin') &&
    EDIT_ROLES.has(type) &&
    (permissions?.can_edit ??
      permissions?.can_update ??
      can_edit ??
      can_update ??
      getRoleRight(roles, type) ??
      true)
  )
}

export function canDelete(roles: UserRoles | undefined, extension: Extension): boolean {
  const { permissions, can_delete, type } = extension
  if (TYPES_WITHOUT_DELETION.includes(type) || !hasRole(roles, 'admin')) return false
  if (type === ExtensionType.Line && !isStaffOrSuperuser(roles)) return false
  return permissions?.can_delete ?? can_delete ?? getRoleRight(roles, type) ?? true
}

/** Returns whether the user's roles allow editing this type, or `undefined` if no role is about extensions. */
function getRoleRight(roles: UserRoles | undefined, type: string): boolean | undefined {
  const roleNames = (roles?.roles ?? []).flatMap(role => [role.name.toLowerCase(), role.type.toLowerCase()])
  const hasRoleName = (requiredRole: string) => roleNames.some(text => text.includes(requiredRole))
  const requiredRole = EDIT_ROLES.get(type)
  if (!requiredRole || ![...EDIT_ROLES.values()].some(hasRoleName)) return undefined
  return hasRoleName(requiredRole)
}
