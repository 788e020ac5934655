/*
 * Runs the version and date parsers, the choice of the update level and the check of the computer
 * on tables of plain values, without Electron or a channel list.
 */
import { expect, it } from 'vitest'
import { canRunNewReleases, createUpdateRequirement } from './version-requirement'
import { getValidIsoDate, getValidVersion, isVersionLower } from './versions'

// Parts compare as numbers: 9 is below 10, though '1.10.0' sorts before '1.9.9' as text. The last
// row has a part above the largest safe integer, so it is invalid, although 1 is below 2.
it.each([
  ['1.9.9', '1.10.0', true],
  ['1.10.0', '1.9.9', false],
  [' 2.0.1 ', '2.0.2', true],
  ['2.0.1', '2.0.1', false],
  ['2.0', '2.0.1', false],
  ['2.0.1', 'v2.0.2', false],
  ['2.0.1-beta', '2.0.2', false],
  ['2.0.1', null, false],
  ['1.0.9007199254740993', '2.0.0', false],
])('%s is lower than %s: %s', (version, otherVersion, isLower) => {
  expect(isVersionLower(version, otherVersion)).toBe(isLower)
})

it('reads only existing days', () => {
  // February 30 and month 13 fit the pattern, so the check of the date itself has to refuse them.
  expect(['2026-02-28', '2025-02-30', '2025-13-01', '2025-1-1', 7].map(getValidIsoDate)).toEqual([
    '2026-02-28',
    null,
    null,
    null,
    null,
  ])
  expect(getValidVersion(' 1.2.3 ')).toBe('1.2.3')
})

it.each([
  [{ minimumVersion: '1.2.0' }, 'required'],
  [{ minimumVersion: '1.1.4', recommendedVersion: '1.2.0' }, 'recommended'],
  [{ minimumVersion: 'v1.2.0', recommendedVersion: '1.2' }, 'none'],
  [null, 'none'],
  [undefined, 'none'],
])('version 1.1.4 with the requirements %j: %s', (requirements, level) => {
  expect(createUpdateRequirement('1.1.4', requirements, null).level).toBe(level)
})

// On macOS, x64 passes only if translated, which means that the computer itself has an ARM
// processor.
it.each([
  ['win32', 'x64', '10.0.22631', false, true],
  ['win32', 'ia32', '10.0.19045', false, false],
  ['darwin', 'arm64', '13.1', false, true],
  ['darwin', 'arm64', '12.7', false, false],
  ['darwin', 'x64', '14.0', false, false],
  ['darwin', 'x64', '14.0', true, true],
] as const)(
  'new releases run on %s %s %s, emulated %s: %s',
  (platform, arch, version, isTranslated, canRun) => {
    expect(canRunNewReleases({ platform, arch, version }, isTranslated)).toBe(canRun)
  },
)
