// Derives the permissions on the hotel pages from the user's roles.
import { useMemo } from 'react'
import { AppRoute } from '@/core/page/app-route'
import type { UserRoles } from '@/core/service/users'
import { hasRole, isStaffOrSuperuser } from '@/core/session/roles'
import { useUserSession } from '@/core/session/use-user-session'

/** In these names, "queues" are the rooms with their wake-up calls and voicemails. */
export interface HotelPermissions {
  canViewDashboard: boolean
  canViewQueues: boolean
  canEditQueues: boolean
  canNewQueues: boolean
  canDeleteQueues: boolean
  /**
   * Depends on the staff or superuser check alone; the admin check isn't consulted for it, unlike
   * for `canThumbDownloadSettings`.
   */
  canThumbDownloadQueues: boolean
  canViewScheduler: boolean
  canEditScheduler: boolean
  canViewHistory: boolean
  canViewSettings: boolean
  canEditSettings: boolean
  canThumbDownloadSettings: boolean
}

/** The kinds of hotel pages that need different permissions. */
export type HotelAccessKind = 'dashboard' | 'wakeup' | 'settings' | 'history'

/**
 * Returned as the same object whenever there are no user roles, so it must not be modified.
 */
export const NO_HOTEL_PERMISSIONS: HotelPermissions = {
  canViewDashboard: false,
  canViewQueues: false,
  canEditQueues: false,
  canNewQueues: false,
  canDeleteQueues: false,
  canThumbDownloadQueues: false,
  canViewScheduler: false,
  canEditScheduler: false,
  canViewHistory: false,
  canViewSettings: false,
  canEditSettings: false,
  canThumbDownloadSettings: false,
}

/**
 * `satisfies` makes the compiler demand an entry for each access kind and reject unknown
 * permission names. A new kind therefore has to be added here too.
 */
const REQUIRED_PERMISSIONS = {
  dashboard: 'canViewDashboard',
  settings: 'canViewSettings',
  wakeup: 'canViewScheduler',
  history: 'canViewHistory',
} as const satisfies Record<HotelAccessKind, keyof HotelPermissions>

/**
 * The checks are independent of each other, and each permission names the ones it needs. Viewing
 * the dashboard and the queues needs no particular role: any defined `userRoles` is enough, even
 * with an empty role list. Without `userRoles`, nothing is granted.
 */
export function getHotelPermissions(userRoles: UserRoles | undefined): HotelPermissions {
  if (!userRoles) return NO_HOTEL_PERMISSIONS
  const isUnrestricted = hasRole(userRoles, 'unrestricted')
  const isAdmin = hasRole(userRoles, 'admin')
  const isStaff = isStaffOrSuperuser(userRoles)
  return {
    canViewDashboard: true,
    canViewQueues: true,
    canEditQueues: isUnrestricted,
    canNewQueues: isUnrestricted,
    canDeleteQueues: isUnrestricted,
    canThumbDownloadQueues: isStaff,
    canViewScheduler: isUnrestricted,
    canEditScheduler: isUnrestricted,
    canViewHistory: isAdmin,
    canViewSettings: isAdmin || isStaff,
    canEditSettings: false,
    canThumbDownloadSettings: isAdmin || isStaff,
  }
}

/**
 * Looks up the one permission that the kind of page requires, so callers don't need to know the
 * permission names.
 */
export function hasHotelAccess(permissions: HotelPermissions, kind: HotelAccessKind): boolean {
  return permissions[REQUIRED_PERMISSIONS[kind]]
}

/**
 * The order of the list is the order of preference. A user who may view both the dashboard and the
 * settings gets `AppRoute.HOTELS`. Returns `undefined` if no page is allowed.
 */
export function getFirstAllowedHotelRoute(permissions: HotelPermissions) {
  const routes = [
    { kind: 'dashboard', route: AppRoute.HOTELS },
    { kind: 'settings', route: AppRoute.HOTELS_SETTINGS },
    { kind: 'wakeup', route: AppRoute.HOTELS_WAKEUP },
    { kind: 'history', route: AppRoute.HOTELS_WAKEUP_HISTORY },
  ] as const
  return routes.find(({ kind }) => hasHotelAccess(permissions, kind))?.route
}

/**
 * Memoized by the roles, so the returned object stays the same between renders until they change.
 * While the session has no roles, `hasAnyAccess` is false and `firstAllowedRoute` is undefined, so
 * a caller can't tell roles that are still absent from a user without access.
 */
export function useHotelPermissions() {
  const userRoles = useUserSession(session => session.userRoles)
  return useMemo(() => {
    const permissions = getHotelPermissions(userRoles)
    const firstAllowedRoute = getFirstAllowedHotelRoute(permissions)
    return { permissions, hasAnyAccess: firstAllowedRoute !== undefined, firstAllowedRoute }
  }, [userRoles])
}
