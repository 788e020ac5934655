import { createMemoryRouter } from 'react-router'
import { beforeAll, expect, it, vi } from 'vitest'
import { StorageKey } from '@/core/storage/storage-keys'
import { routeTable } from './route-table'

beforeAll(async () => {
  await Promise.all([
    import('../pbx-choice/select-pbx-page'),
    import('./signed-in-root'),
    import('@/history/calls-page'),
    import('@/history/call-details-route'),
    import('../hotels/hotels-page-frame'),
    import('../hotels/hotel-routes'),
  ])
})

/** Returns the address after all redirects, without rendering a page. */
async function resolve(address: string): Promise<string> {
  const router = createMemoryRouter(routeTable, { initialEntries: [address] })
  // On a busy machine, loading the script of a page takes longer than other tests wait.
  const options = { timeout: 15_000 }
  await expect.poll(() => router.state.initialized && router.state.navigation.state, options).toBe('idle')
  const { pathname, search } = router.state.location
  router.dispose()
  return pathname + search
}

function signIn(payload: string): void {
  const authData = { appSessionJwts: { access_token: `head.${payload}.signature`, refresh_token: 'r' } }
  localStorage.setItem(StorageKey.AuthData, JSON.stringify(authData))
}

it.each([
  ['/', '/login'],
  ['/voicemails/55', '/login?returnUrl=%2Fvoicemails%2F55'],
  ['/calls/7?tab=a&x=b c', '/login?returnUrl=%2Fcalls%2F7%3Ftab%3Da%26x%3Db%2520c'],
  ['/select-pbx?returnUrl=%2Ffaxes', '/login?returnUrl=%2Ffaxes'],
  ['/secure-fax/abc', '/secure-fax/abc'],
])('sends a signed-out user from %s to %s', async (address, target) => {
  expect(await resolve(address)).toBe(target)
  vi.spyOn(console, 'error').mockImplementation(() => {})
  signIn('not-json')
  expect(await resolve(address)).toBe(target)
})

it.each([
  ['/users?page=2', '/admin/users?page=2'],
  ['/integrations/a%2Fb', '/admin/integrations/a%2Fb'],
  ['/settings/users/7?tab=fax', '/admin/users/7?tab=fax'],
  ['/settings/devices/7', '/admin/devices/7'],
  ['/settings/schedules?x=1', '/admin/schedules'],
  ['/settings/extensions/line/4', '/admin/extensions/line/4'],
  ['/settings/hotels/wakeup-history', '/hotels/wakeup-history'],
  ['/settings/notifications', '/settings/notifications'],
  ['/admin/hotels/wakeup', '/hotels/wakeup'],
  ['/admin/user-groups/add', '/admin/user-groups/add'],
  ['/desktop-update', '/open?to=updates'],
  ['/popup-dev', '/popup?dev=true'],
])('sends a signed-in user from %s to %s', async (address, target) => {
  signIn(btoa(JSON.stringify({ id: 4, exp: 1 })))
  expect(await resolve(address)).toBe(target)
})
