// The public pages and those of the windows themselves: links from outside never lead there.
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

/** The one that a path lies in; none for the screens of signed-in users. */
export function findShellRoute(path: string): string | undefined {
  const address = `${path.toLowerCase()}/`
  return SHELL_ROUTES.find(route => address.startsWith(`${route}/`))
}
