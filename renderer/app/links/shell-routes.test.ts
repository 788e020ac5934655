/*
 * Checks that the whole first segment decides the route, in any case and whatever follows it.
 */
import { expect, it } from 'vitest'
import { findShellRoute } from './shell-routes'

it.each([
  ['/login', '/login'],
  ['/Reset-Password/token/7', '/reset-password'],
  ['/popup-dev', '/popup-dev'],
  ['/opened', undefined],
  ['/calls/login', undefined],
])('finds that %s belongs to %s', (path, route) => {
  expect(findShellRoute(path)).toBe(route)
})
