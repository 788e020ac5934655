import { BaseUrl } from '@/core/platform/base-url'

const PRIVATE_SCHEME = 'vururarevod:'

/** The absolute address of a page of the app, as a colleague can open it. The current page unless given. */
export function buildShareUrl(
  path = location.pathname + location.search,
  query: Readonly<Record<string, string | number | undefined>> = {},
): string {
  // The desktop app's own pages have an address that nobody else can open.
  const url = new URL(path, location.protocol === PRIVATE_SCHEME ? BaseUrl.WEB_APP : location.origin)
  for (const [name, value] of Object.entries(query)) {
    if (value !== undefined) url.searchParams.set(name, String(value))
  }
  return url.href
}
