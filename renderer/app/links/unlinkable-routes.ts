// Public pages and the pages of other windows. Links from outside never open them.
const UNLINKABLE_ROUTES = [
  '/login',
  '/select-pbx',
  '/forgot-password',
  '/reset-password',
  '/secure-fax',
  '/virtualfax',
  '/open',
  '/desktop-update',
  '/opened-in-desktop',
  '/popup',
  '/popup-dev',
  '/icons',
]

/** Returns the route of the public page or other window that the path belongs to, or undefined for any other path. */
export function findUnlinkableRouteForPath(path: string): string | undefined {
  const address = `${path.toLowerCase()}/`
  return UNLINKABLE_ROUTES.find(route => address.startsWith(`${route}/`))
}
