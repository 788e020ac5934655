import { PBX_PARAMETER } from '@/core/page/pbx-parameter'
import { BaseUrl } from '@/core/platform/base-url'
import { getPbxId } from './user-session-record'

const PRIVATE_SCHEME = 'vururarevod:'

/**
 * Returns the absolute address of a page of the app, as a colleague can open it: it names the PBX to which the page
 * belongs. The current page unless given.
 */
export function buildShareUrl(
  path = location.pathname + location.search,
  query: Readonly<Record<string, string | number | undefined>> = {},
): string {
  // The desktop app's own pages have an address that nobody else can open.
  const url = new URL(path, location.protocol === PRIVATE_SCHEME ? BaseUrl.WEB_APP : location.origin)
  for (const [name, value] of Object.entries({ ...query, [PBX_PARAMETER]: getPbxId() })) {
    if (value !== undefined) url.searchParams.set(name, String(value))
  }
  return url.href
}
