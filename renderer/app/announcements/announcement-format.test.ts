import { describe, expect, it } from 'vitest'
import { parseAnnouncements } from './announcement-format'

const ITEM = { id: 'a', version: 1, severity: 'info', title: { en: 'Hello' } }
const parse = (...entries: unknown[]) => parseAnnouncements({ announcements: entries })

describe('parseAnnouncements', () => {
  it.each([
    ['no JSON', '{', ['Invalid JSON']],
    ['no object', '[]', [expect.stringMatching(/^\(root\): /)]],
    ['without a list', { announcements: 'none' }, [expect.stringMatching(/^announcements: /)]],
  ])('returns only an issue for a payload that is %s', (_what, payload, problems) => {
    const issues = [{ index: -1, reason: 'invalid_envelope', problems }]
    expect(parseAnnouncements(payload)).toEqual({ announcements: [], issues })
  })

  it('skips invalid entries, and keeps the first of two with the same id', () => {
    const { announcements, issues } = parse(
      { ...ITEM, version: 0 },
      { ...ITEM, severity: 'critical' },
      ITEM,
      { ...ITEM, id: 'b' },
    )
    expect(announcements.map(({ id, dismissMode }) => [id, dismissMode])).toEqual([
      ['a', 'collapse'],
      ['b', 'dismiss'],
    ])
    expect(issues.map(({ index, id, reason }) => [index, id, reason])).toEqual([
      [0, 'a', 'invalid_entry'],
      [2, 'a', 'duplicate_id'],
    ])
    expect(parseAnnouncements(JSON.stringify({ announcements: [ITEM] })).announcements).toHaveLength(1)
    expect(parseAnnouncements(undefined)).toEqual({ announcements: [], issues: [] })
  })
})

it('normalizes languages, countries and times', () => {
  const [announcement] = parse({
    ...ITEM,
    title: { EN: ' Hello ', en_GB: 'Hullo' },
    startsAt: '2026-01-05T10:00+01:00',
    audience: { countries: [' us '] },
  }).announcements
  expect(announcement).toMatchObject({
    title: { en: 'Hello', 'en-gb': 'Hullo' },
    startsAt: Date.UTC(2026, 0, 5, 9),
    audience: { countries: ['US'] },
  })
})

it.each<[object, string]>([
  [{ id: '-a' }, 'id: Use letters, digits, "-" and "_"'],
  [{ title: { en_US: 'Hi' } }, 'title: English (en) text is required'],
  [{ title: { en: ' ' } }, 'title.en: Too small: expected string to have >=1 characters'],
  [{ startsAt: '2026-01-05T10:00:00' }, 'startsAt: Use a date and time with "Z" or an offset'],
  [
    { startsAt: '2026-01-05T10:00:00Z', endsAt: '2026-01-05T11:00:00+01:00' },
    'endsAt: endsAt must be after startsAt',
  ],
  [
    { severity: 'critical', dismissMode: 'dismiss' },
    'dismissMode: critical announcements cannot use dismiss',
  ],
  [{ audience: { countries: ['uk'] } }, 'audience.countries.0: Use GB for the United Kingdom'],
  [
    { audience: { countries: ['US', 'USA'] } },
    'audience.countries.1: Use a two-letter ISO country code, for example US',
  ],
  [{ audience: { minVersion: '1.0' } }, 'audience.minVersion: Must be a semver version, for example 1.0.95'],
  [{ audience: { roles: [] } }, 'audience.roles: Too small: expected array to have >=1 items'],
  ...[
    'https://vantri.example.evil.example',
    'javascript:alert(1)',
    '//evil.example',
    '/\\evil.example',
    'calls',
  ].map((url): [object, string] => [
    { cta: { label: { en: 'Go' }, url } },
    'cta.url: Link must be an in-app path or an approved Vantri domain',
  ]),
])('rejects %o', (fields, problem) => {
  expect(parse({ ...ITEM, ...fields }).issues).toEqual([
    { index: 0, id: expect.any(String), reason: 'invalid_entry', problems: [problem] },
  ])
})

it.each(['/calls?x=1', 'https://help.vantri.example/a', 'http://vantri.example'])('accepts %s', url => {
  expect(parse({ ...ITEM, cta: { label: { en: 'Go' }, url } }).issues).toEqual([])
})
