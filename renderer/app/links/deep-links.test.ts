/*
 * Runs links through `handleDeepLink` and compares what comes out, whether an address, the
 * changelog callback or a warning, as one flat list. Two tests also match the resulting addresses
 * against the app's route table, so that allowed targets and screens stay in step. The last table
 * calls `sanitizeAppPath` directly, without the check of allowed targets.
 */
import { matchRoutes } from 'react-router'
import { expect, it, vi } from 'vitest'
import { Logger } from '@/core/logging/logger'
import { routeTable } from '../routes/route-table'
import { sanitizeAppPath } from './app-path'
import { handleDeepLink } from './deep-links'

/**
 * Because all outcomes share one list, comparing it with a single entry also proves that nothing
 * else happened, such as a warning besides a navigation. A warning with data appears as the JSON
 * of that data, one without as its message.
 */
function openLink(link: string) {
  const warn = vi.spyOn(Logger.prototype, 'warn').mockImplementation(() => {})
  const navigate = vi.fn()
  const onChangelog = vi.fn()
  handleDeepLink(link, navigate, { onChangelog })
  const warnings = warn.mock.calls.map(([message, data]) => (data ? JSON.stringify(data) : message))
  warn.mockRestore()
  return [...navigate.mock.calls.flat(), ...onChangelog.mock.calls.map(() => 'changelog'), ...warnings]
}

// In `settings/phone/audio?a=1#x`, the third segment would become the fragment, but the link has
// its own `#x`, so `audio` is dropped. `tel:100%` can't be decoded, so it is kept as written and
// its percent sign becomes `%25`.
it.each<[link: string, result: string]>([
  ['vantri://Analytics/5?x=1', '/call-analytics/5?x=1'],
  ['VANTRI:calls', '/calls'],
  ['vantri://', '/'],
  ['vantri:///calls/', '/calls'],
  ['vantri://settings/users/5', '/settings/users/5'],
  ['vantri://settings/profile/desktop-app', '/settings/profile#desktop-app'],
  ['vantri://settings/phone/audio?a=1#x', '/settings/phone?a=1#x'],
  ['vantri://settings/hotels/wakeup', '/settings/hotels/wakeup'],
  ['vantri://settings/updates?check', '/settings/updates?check'],
  ['vantri://changelog', 'changelog'],
  ['tel:+15551234567', '/web-phone?number=%2B15551234567'],
  ['tel://(555) 123-4567', '/web-phone?number=(555)%20123-4567'],
  ['tel:+1%20(555)%20123-4567', '/web-phone?number=%2B1%20(555)%20123-4567'],
  ['tel:1-800-FLOWERS', '/web-phone?number=1-800-FLOWERS'],
  ['tel:555-0143;ext=12;phone-context=+1202', '/web-phone?number=555-0143'],
  ['tel:+15551234567?autoDial=1', '/web-phone?number=%2B15551234567'],
  ['tel:100%', '/web-phone?number=100%25'],
  ['', 'Received empty deep link'],
  ...[
    'vantri://calls/../admin',
    'vantri://calls/%2e%2E',
    'vantri://calls/%zz',
    'vantri://calls//5',
    'vantri://calls?q=<b>',
    'vantri://calls\\..\\admin',
    'vantri://calls?x=1\n',
    'https://vantri.example/calls',
  ].map((link): [string, string] => [link, '{"reason":"unsafe"}']),
  ['vantri://login', '{"reason":"outside-shell","route":"/login"}'],
  ['vantri://Reset-Password/a/b', '{"reason":"outside-shell","route":"/reset-password"}'],
  ['vantri://billing', '{"reason":"unknown"}'],
])('handles the link "%s": %s', (link, result) => {
  expect(openLink(link)).toEqual([result])
})

it('opens only pages of signed-in users', () => {
  // Written out, because `TARGETS` isn't exported. Removing a target there makes this test fail.
  const targets = [
    ...['calls', 'missed-calls', 'voicemails', 'messaging', 'faxes', 'contacts', 'users', 'call-analytics'],
    ...['web-phone', 'reporting', 'settings', 'hotels', 'admin', 'status', 'schedules', 'integrations'],
  ]
  for (const target of targets) {
    expect(openLink(`vantri://${target}`)).toEqual([`/${target}`])
    const matches = matchRoutes(routeTable, `/${target}`) ?? []
    // More than one match means that the address belongs to a route nested in another one. A lone
    // top-level route isn't enough.
    expect(matches.length, `${target} is no screen`).toBeGreaterThan(1)
  }
})

it('opens the list for a link to a missed call', () => {
  // The link keeps its `5`, since only the first segment is compared with the allowed targets.
  // `pathnameBase` leaves out what a trailing `*` in a route has matched.
  const [link = ''] = openLink('vantri://missed-calls/5')
  expect(matchRoutes(routeTable, link)?.at(-1)?.pathnameBase).toBe('/missed-calls')
})

// `//` loses one slash at each end and counts as the root. `//evil.example` loses only the first,
// which leaves an empty segment, so it is rejected. The `/../` after the question mark isn't part
// of the path and isn't checked as segments.
it.each([
  ['calls/12/', '/calls/12'],
  ['/', '/'],
  ['//', '/'],
  ['//evil.example', null],
  ['/a(b)', null],
  ['/a:b', null],
  ['/@me/a+b,c=d?x=/../#y', '/@me/a+b,c=d?x=/../#y'],
])('sanitizes the path "%s" to %s', (text, path) => {
  expect(sanitizeAppPath(text)).toBe(path)
})
