import { expect, it } from 'vitest'
import { isWorthReporting } from './crash-filter'

const LOST_UPDATE = "ENOENT: no such file, open '/Caches/vantri.ShipIt/update.zip'"

it.each([
  ['an error of the app', 'x is undefined', 'generic', undefined, true],
  ['a lost connection', 'net::ERR_INTERNET_DISCONNECTED', 'generic', undefined, false],
  ['an unknown host', 'getaddrinfo enotfound a.example', 'generic', undefined, false],
  ['a connection lost during an update', 'net::ERR_FAILED', 'generic', 'autoupdate', true],
  [
    'a missing update file, as an unhandled rejection',
    LOST_UPDATE,
    'auto.node.onunhandledrejection',
    undefined,
    false,
  ],
  ['a missing update file, reported explicitly', LOST_UPDATE, 'generic', undefined, true],
  ['a damaged update', 'The code is not signed at all', 'onunhandledrejection', undefined, false],
])('filters %s', (_what, value, type, source, isReported) => {
  const event = { exception: { values: [{ value, mechanism: { type } }] }, tags: { source } }
  expect(isWorthReporting(event)).toBe(isReported)
})
