// Derives the permissions of a user from the roles that the service returns.
import type { UserRoles } from '@/core/service/users'
import {
  createStoredListParser,
  createStoredObjectParser,
  parseStoredString,
} from '@/core/storage/stored-value-parsers'

/** Each level includes those before it. */
const ADMINISTRATOR_LEVELS = ['admin', 'senior', 'super'] as const
const PORTAL_LEVELS = ['limited', 'restricted', 'unrestricted'] as const

export type AdministratorLevel = (typeof ADMINISTRATOR_LEVELS)[number]
export type PortalLevel = (typeof PORTAL_LEVELS)[number]

interface RoleInfo {
  administratorLevel: AdministratorLevel | null
  portalLevel: PortalLevel | null
  /** Whether the user is staff of the service. */
  isVantriStaff: boolean
  isSuperuser: boolean
  roleNames: string[]
  roleTypes: string[]
}

/** Removes roles without a name or a type, which grant nothing. */
export const parseStoredUserRoles = createStoredObjectParser<UserRoles>(
  {},
  {
    roles: createStoredListParser(
      createStoredObjectParser<UserRoles['roles'][number]>({
        name: parseStoredString,
        type: parseStoredString,
      }),
    ),
  },
)

export function getRoleInfo(userRoles: UserRoles | undefined): RoleInfo {
  const roles = userRoles?.roles ?? []
  const roleNames = roles.map(role => role.name)
  const roleTypes = roles.map(role => role.type)
  const isSuperuser = Boolean(userRoles?.is_superuser)
  const names = roleNames.map(normalize)
  const types = roleTypes.map(normalize)
  const isNamed = (...searched: string[]) => searched.some(name => names.includes(name))
  const isOfType = (...searched: string[]) =>
    searched.some(typeName => types.some(type => type.includes(typeName)))

  return {
    administratorLevel: findAdministratorLevel(),
    portalLevel: PORTAL_LEVELS.findLast(level => isOfType(`portal ${level}`)) ?? null,
    isVantriStaff: Boolean(userRoles?.is_staff) || isNamed('vantri'),
    isSuperuser,
    roleNames,
    roleTypes,
  }

  function findAdministratorLevel(): AdministratorLevel | null {
    if (isSuperuser || isNamed('super_admin', 'super_user') || isOfType('super administrator')) return 'super'
    if (isNamed('vantri') || isOfType('internal administrator', 'senior administrator')) return 'senior'
    return isNamed('admin') || isOfType('administrator') ? 'admin' : null
  }
}

export function hasRole(
  userRoles: UserRoles | undefined,
  required: AdministratorLevel | PortalLevel,
): boolean {
  const { administratorLevel, portalLevel, isVantriStaff, isSuperuser } = getRoleInfo(userRoles)
  if (isSuperuser || isVantriStaff) return true
  if (includes(ADMINISTRATOR_LEVELS, required)) {
    return isAtLeast(ADMINISTRATOR_LEVELS, administratorLevel, required)
  }
  if (!includes(PORTAL_LEVELS, required)) return false
  return administratorLevel !== null || isAtLeast(PORTAL_LEVELS, portalLevel, required)
}

/** Returns whether a role name contains that of an administrator role. Unlike `hasRole`, this accepts `pbx_admin`. */
export function hasAdminRoleName(userRoles: UserRoles | undefined): boolean {
  if (isSuperuser(userRoles)) return true
  const names = userRoles?.roles?.map(role => role.name) ?? []
  return names.some(name => ['vantri', 'super_user', 'admin'].some(part => name.includes(part)))
}

/** Returns whether the user has a role that can view data, but not change or download it. */
export function hasReadOnlyRole(userRoles: UserRoles | undefined): boolean {
  return userRoles?.roles?.some(role => role.type === 'Portal Limited') ?? false
}

export function isSuperuser(userRoles: UserRoles | undefined): boolean {
  return Boolean(userRoles?.is_superuser)
}

export function isStaffOrSuperuser(userRoles: UserRoles | undefined): boolean {
  return Boolean(userRoles?.is_staff) || isSuperuser(userRoles)
}

function normalize(text: string): string {
  return text.toLowerCase().trim()
}

function includes<Level extends string>(levels: readonly Level[], level: string): level is Level {
  return levels.some(known => known === level)
}

function isAtLeast<Level>(levels: readonly Level[], actual: Level | null, required: Level): boolean {
  return actual !== null && levels.indexOf(actual) >= levels.indexOf(required)
}
