import { PBX_ID_PARAMETER } from '@/core/page/pbx-parameter'
import { BaseUrl } from '@/core/platform/base-url'
import { getCurrentPbxId } from './user-session-record'

const PRIVATE_SCHEME = 'vururarevod:'

/**
 * Returns a URL that colleagues can open. It contains the id of the current PBX. `path` defaults to the current page.
 */
export function buildShareUrl(
  path = location.pathname + location.search,
  query: Readonly<Record<string, string | number | undefined>> = {},
): string {
  // URLs of the desktop app only work inside the app, so they are replaced by those of the web app.
  const url = new URL(path, location.protocol === PRIVATE_SCHEME ? BaseUrl.WEB_APP : location.origin)
  for (const [name, value] of Object.entries({ ...query, [PBX_ID_PARAMETER]: getCurrentPbxId() })) {
    if (value !== undefined) url.searchParams.set(name, String(value))
  }
  return url.href
}
