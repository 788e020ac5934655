// Redirects old links to pages that have moved.
import { type RouteObject, redirect } from 'react-router'

interface RedirectOptions {
  /** The start of the old address, which `to` replaces. */
  from: string
  to: string
  keepsQuery?: boolean
}

function createRedirect(path: string, { from, to, keepsQuery = false }: RedirectOptions): RouteObject {
  return {
    path,
    loader: ({ request }) => {
      const { pathname, search } = new URL(request.url)
      return redirect(to + pathname.slice(from.length) + (keepsQuery ? search : ''))
    },
  }
}

const HOTEL_SECTIONS = ['hotels', 'hotels/settings', 'hotels/wakeup', 'hotels/wakeup-history']

export const redirectsToAdmin: RouteObject[] = [
  'users',
  'users/:userId',
  'integrations',
  'integrations/:integrationId',
].map(path => createRedirect(path, { from: '', to: '/admin', keepsQuery: true }))

export const redirectsFromAdmin: RouteObject[] = HOTEL_SECTIONS.map(path =>
  createRedirect(`admin/${path}`, { from: '/admin', to: '' }),
)

/** The pages of the administration and of hotels were once part of the settings. */
export const redirectsFromSettings: RouteObject[] = [
  ...['users', 'users/:userId', 'extensions'].map(path =>
    createRedirect(`settings/${path}`, { from: '/settings', to: '/admin', keepsQuery: true }),
  ),
  ...[
    'user-groups',
    'user-groups/add',
    'user-groups/:userGroupId/edit',
    'messaging-groups',
    'messaging-groups/:groupId',
    'switchboards',
    'switchboards/:extensionDialPlan',
    'devices',
    'devices/new',
    'devices/:deviceId',
    'sound-clips',
    'sound-clips/new',
    'sound-clips/:soundClipId',
    'music-on-hold',
    'music-on-hold/:playlistId',
    'phone-numbers',
    'phone-numbers/:phoneNumberId',
    'extensions/:type/:extensionId',
    'pbx-settings',
    'schedules',
    'system-settings',
    'api-access',
  ].map(path => createRedirect(`settings/${path}`, { from: '/settings', to: '/admin' })),
  ...HOTEL_SECTIONS.map(path => createRedirect(`settings/${path}`, { from: '/settings', to: '' })),
]
