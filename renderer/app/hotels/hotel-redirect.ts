import { AppRoute } from '@/core/page/app-route'
import type { Pbx } from '@/core/service/pbxes'
import { isHospitalityPbx } from '@/core/session/hospitality'
import {
  getFirstAllowedHotelRoute,
  type HotelAccessKind,
  type HotelPermissions,
  hasHotelAccess,
} from '@/hospitality/hotel-permissions'

interface HotelPageRequest {
  pbx: Pick<Pbx, 'industry_type'> | undefined
  requiredAccess: HotelAccessKind
  permissions: HotelPermissions
  currentPathname: string
}

/** Returns the page to redirect to, or undefined if the user may see the hotel page. */
export function resolveHotelRedirect({
  pbx,
  requiredAccess,
  permissions,
  currentPathname,
}: HotelPageRequest) {
  if (!isHospitalityPbx(pbx)) return AppRoute.CALLS
  if (hasHotelAccess(permissions, requiredAccess)) return undefined
  const route = getFirstAllowedHotelRoute(permissions)
  return route && route !== currentPathname ? route : AppRoute.CALLS
}
