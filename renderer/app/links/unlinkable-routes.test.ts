import { expect, it } from 'vitest'
import { findUnlinkableRouteForPath } from './unlinkable-routes'

it.each([
  ['/login', '/login'],
  ['/Reset-Password/token/7', '/reset-password'],
  ['/popup-dev', '/popup-dev'],
  ['/opened', undefined],
  ['/calls/login', undefined],
])('finds that %s belongs to %s', (path, route) => {
  expect(findUnlinkableRouteForPath(path)).toBe(route)
})
