import { AppRoute } from '@/core/page/app-route'

const AREAS = Object.values(AppRoute).filter(route => route !== AppRoute.HOME && !route.includes(':'))

/** Those of its parameters that name people or a record of one PBX. */
const OF_ONE_PBX = ['u', 'vp', 't']

/** Where the user stands when the PBX changes: a record of the old one, by its number, is left for its list. */
export function findAreaStart(pathname: string): string {
  const namesRecord = pathname.split('/').some(segment => /\d/.test(segment))
  if (!namesRecord) return pathname
  const areas = AREAS.filter(route => `${pathname}/`.startsWith(`${route}/`))
  return areas.sort((one, other) => other.length - one.length)[0] ?? AppRoute.HOME
}

/** The search among calls goes along to another PBX; other lists begin anew. */
export function findSearchAtStart(start: string, search: string): string {
  if (start !== AppRoute.CALLS) return ''
  const params = new URLSearchParams(search)
  for (const name of OF_ONE_PBX) params.delete(name)
  return params.toString()
}
