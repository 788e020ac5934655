// Public pages and the pages of other windows. Links from outside never open them.
const SHELL_ROUTES = [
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

/** Returns the route that contains the path, or undefined for pages of signed-in users. */
export function findUnlinkableRoute(path: string): string | undefined {
  const address = `${path.toLowerCase()}/`
  return SHELL_ROUTES.find(route => address.startsWith(`${route}/`))
}
