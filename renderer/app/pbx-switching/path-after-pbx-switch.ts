import { AppRoute } from '@/core/page/app-route'

const AREAS = Object.values(AppRoute).filter(route => route !== AppRoute.HOME && !route.includes(':'))

/** Search parameters of the calls page that contain ids of one PBX. */
const PBX_SPECIFIC_PARAMETERS = ['u', 'vp', 't']

/**
 * Returns the page to show after switching the PBX. The address of a record, which contains a number, becomes that of
 * its list.
 */
export function getPathAfterPbxSwitch(pathname: string): string {
  const isRecordPath = pathname.split('/').some(segment => /\d/.test(segment))
  if (!isRecordPath) return pathname
  const areas = AREAS.filter(route => `${pathname}/`.startsWith(`${route}/`))
  return areas.sort((one, other) => other.length - one.length)[0] ?? AppRoute.HOME
}

/** Returns the search parameters that the page `start` keeps after switching the PBX. Only the calls page keeps any. */
export function getQueryStringAfterPbxSwitch(start: string, search: string): string {
  if (start !== AppRoute.CALLS) return ''
  const params = new URLSearchParams(search)
  for (const name of PBX_SPECIFIC_PARAMETERS) params.delete(name)
  return params.toString()
}
