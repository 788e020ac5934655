import { AppRoute } from '@/core/page/app-route'

/** Returns whether the address belongs to the area `target`. The start page `/` belongs to the calls. */
export function isNavPathActive(pathname: string, target: string): boolean {
  const area = target.startsWith('/') ? target : `/${target}`
  return pathname === area || pathname.startsWith(`${area}/`) || (area === AppRoute.CALLS && pathname === '/')
}
