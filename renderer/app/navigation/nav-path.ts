import { AppRoute } from '@/core/page/app-route'

/** Whether the address lies in the area of `target`. The calls are also what the app opens with. */
export function isNavPathActive(pathname: string, target: string): boolean {
  const area = target.startsWith('/') ? target : `/${target}`
  return pathname === area || pathname.startsWith(`${area}/`) || (area === AppRoute.CALLS && pathname === '/')
}
