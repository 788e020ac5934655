import { deployment } from '@/core/platform/deployment'

/** Redirects from the former host of the web app, to which old bookmarks lead. Returns whether it does. */
export function redirectFromRetiredHost(
  page: Pick<Location, 'href' | 'hostname' | 'replace'> = location,
): boolean {
  if (page.hostname !== deployment.retiredWebAppHost) return false
  const address = new URL(page.href)
  address.host = deployment.webAppHost
  page.replace(address.href)
  return true
}
