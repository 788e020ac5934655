import type { UserRoles } from '@/core/service/users'
import { hasReadOnlyRole, isStaffOrSuperuser } from '@/core/session/roles'

export function canUseIntegrations(userRoles: UserRoles | undefined): boolean {
  return isStaffOrSuperuser(userRoles) || !hasReadOnlyRole(userRoles)
}
