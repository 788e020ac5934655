import { expect, it } from 'vitest'
import { isWorthReporting } from './crash-filter'

const LOST_UPDATE = "ENOENT: no such file, open '/Caches/vantri.ShipIt/update.zip'"

it.each([
  ['a fault of the app', 'x is undefined', 'generic', undefined, true],
  ['a lost connection', 'net::ERR_INTERNET_DISCONNECTED', 'generic', undefined, false],
  ['an unknown host', 'getaddrinfo enotfound a.example', 'generic', undefined, false],
  ['a lost connection of an update', 'net::ERR_FAILED', 'generic', 'autoupdate', true],
  ['a lost update that nobody caught', LOST_UPDATE, 'auto.node.onunhandledrejection', undefined, false],
  ['a lost update that was reported', LOST_UPDATE, 'generic', undefined, true],
  ['a damaged update', 'The code is not signed at all', 'onunhandledrejection', undefined, false],
])('judges %s', (_what, value, type, source, isReported) => {
  const event = { exception: { values: [{ value, mechanism: { type } }] }, tags: { source } }
  expect(isWorthReporting(event)).toBe(isReported)
})
