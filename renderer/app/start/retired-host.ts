import { deployment } from '@/core/platform/deployment'

/** Old bookmarks lead to the host that the web app has left: goes on to the same address on its new one. */
export function leaveRetiredHost(page: Pick<Location, 'href' | 'hostname' | 'replace'> = location): boolean {
  if (page.hostname !== deployment.retiredWebAppHost) return false
  const address = new URL(page.href)
  address.host = deployment.webAppHost
  page.replace(address.href)
  return true
}
