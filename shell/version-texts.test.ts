/*
 * Compares the texts for systems, versions and the user agent with exact strings, so a changed
 * separator or bracket fails here too.
 */
import { expect, it } from 'vitest'
import { composeUserAgent, formatElectronAndSystem, formatVersion } from './version-texts'

// Build 22000 is the lowest that counts as Windows 11, so the first row fails if the comparison
// becomes a strict one.
it.each([
  ['win32', '10.0.22000', 'Windows 11 (10.0.22000)'],
  ['win32', '10.0.19045', 'Windows 10 (10.0.19045)'],
  ['darwin', '14.1', 'macOS 14.1'],
  ['linux', '6.1.0', 'linux 6.1.0'],
] as const)('formats the system %s %s', (platform, version, name) => {
  expect(formatElectronAndSystem({ platform, version, arch: 'x64' }, '45.0.0')).toBe(
    `Electron 45.0.0 · x64 · ${name}`,
  )
})

it('adds the channel to a version, except for production', () => {
  expect(['prod', '', 'beta'].map(channel => formatVersion('1.1.4', channel))).toEqual([
    '1.1.4',
    '1.1.4',
    '1.1.4-beta',
  ])
  const app = { name: 'Vantri Vavov', version: '1.1.4-beta' }
  expect(composeUserAgent(app, '45.0.0')).toBe('Vantri Vavov (1.1.4-beta) / Electron (45.0.0)')
})
