/*
 * Sends entries through parseAnnouncements and then matchesAudience, so the cases cover the format
 * of the feed and the matching together. A row holds the fields added to a minimal entry, the
 * changes to a default viewer and the expected result. The entry must parse without issues, so
 * `false` comes from the matching and not from a rejected entry.
 */
import { expect, it } from 'vitest'
import { parseAnnouncements } from './announcement-format'
import { type AnnouncementViewerAttributes, matchesAudience } from './audience'

const NOW = Date.parse('2026-01-05T10:00:00Z')
/**
 * The untidy country ` gb` makes the GB cases depend on trimming and upper-casing.
 */
const CONTEXT: AnnouncementViewerAttributes = {
  now: NOW,
  hasRole: role => role === 'admin',
  region: 'production',
  platform: 'web',
  partner: '',
  companyCountry: ' gb',
  appVersion: undefined,
}
const DESKTOP = { platform: 'desktop', appVersion: '1.0.95' } as const

// A period that starts at NOW matches and one that ends at NOW doesn't. Versions follow semver
// order: 1.0.95 is lower than 1.0.100, and higher than 1.0.95-beta.1 because a release ranks above
// its prereleases.
it.each<[object, Partial<AnnouncementViewerAttributes>, boolean]>([
  [{}, {}, true],
  [{ startsAt: '2026-01-05T10:00:00Z' }, {}, true],
  [{ startsAt: '2026-01-05T10:00:01Z' }, {}, false],
  [{ endsAt: '2026-01-05T10:00:00Z' }, {}, false],
  [{ audience: { roles: ['super', 'admin'] } }, {}, true],
  [{ audience: { roles: ['super'] } }, {}, false],
  [{ audience: { regions: ['production_uk'] } }, {}, false],
  [{ audience: { platforms: ['web'], countries: ['GB'] } }, {}, true],
  [{ audience: { platforms: ['desktop'], countries: ['GB'] } }, {}, false],
  [{ audience: { countries: ['GB'] } }, { companyCountry: null }, false],
  [{ audience: { partners: ['default'] } }, {}, true],
  [{ audience: { partners: ['default'] } }, { partner: undefined }, false],
  [{ audience: { partners: ['default'] } }, { partner: 'halvoro' }, false],
  [{ audience: { minVersion: '1.0.0' } }, {}, false],
  [{ audience: { minVersion: '1.0.95', maxVersion: '1.0.95' } }, DESKTOP, true],
  [{ audience: { minVersion: '1.0.100' } }, DESKTOP, false],
  [{ audience: { maxVersion: '1.0.95-beta.1' } }, DESKTOP, false],
  [{ audience: { maxVersion: '9.0.0' } }, { ...DESKTOP, appVersion: 'unknown' }, false],
])('matches %o with %o: %s', (fields, viewer, expected) => {
  const item = { id: 'a', version: 1, severity: 'info', title: { en: 'Hello' }, ...fields }
  const { announcements, issues } = parseAnnouncements({ announcements: [item] })
  expect(issues).toEqual([])
  expect(announcements.map(announcement => matchesAudience(announcement, { ...CONTEXT, ...viewer }))).toEqual(
    [expected],
  )
})
