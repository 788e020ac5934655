import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'

import { getManifestPartnerId, isTestBuild } from './edition'
import { readPackageManifest } from './package-manifest'
import { readTesterSettingsFile } from './tester-settings'
import { DEFAULT_RELEASE_CHANNELS } from './updates/channel-list'
import {
  readBuildChannelFromManifest,
  readChannelSettings,
  writeChannelSettings,
} from './updates/channel-settings'

let folder = ''
beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  folder = mkdtempSync(join(tmpdir(), 'package-'))
  mkdirSync(join(folder, 'shell'))
})
afterEach(() => rmSync(folder, { recursive: true }))

it.each([
  ['above the scripts of an installed app', 'package.json', true, 'acme'],
  ['beside the scripts of an installed app', 'shell/package.json', true, 'acme'],
  ['beside the scripts of a run from source', 'shell/package.json', false, 'acme'],
  ['above the scripts of a run from source', 'package.json', false, null],
])('reads the manifest %s', (_place, file, isPackaged, partner) => {
  writeFileSync(join(folder, file), '{"partnerId":"acme"}')
  expect(getManifestPartnerId(readPackageManifest(join(folder, 'shell'), isPackaged))).toBe(partner)
})

it('ignores a broken manifest, and finds no partner in the standard edition', () => {
  writeFileSync(join(folder, 'package.json'), '{')
  expect(readPackageManifest(join(folder, 'shell'), true)).toEqual({})
  expect([{}, { partnerId: '' }, { partnerId: 'default' }].map(getManifestPartnerId)).toEqual([
    null,
    null,
    null,
  ])
})

it.each([
  [{ buildEnv: 'beta' }, true, 'beta', false],
  [{ buildEnv: 'nightly' }, true, 'nightly', true],
  [{ buildEnv: 'production' }, true, 'prod', false],
  [{ build: { extraMetadata: { buildEnv: 'dev' } } }, true, 'dev', false],
  [{ buildEnv: 'elsewhere' }, true, 'prod', false],
  [{ buildEnv: 'beta' }, false, 'dev', false],
])('finds the build channel of %j, packaged: %s', (manifest, isPackaged, channel, isTestVersion) => {
  expect(readBuildChannelFromManifest(manifest, isPackaged, DEFAULT_RELEASE_CHANNELS)).toBe(channel)
  expect(isTestBuild(manifest, isPackaged)).toBe(isTestVersion)
})

it.each([
  ['{"currentChannel":"beta"}', true, 'beta'],
  ['{"currentChannel":7}', true, 'prod'],
  ['{', true, 'prod'],
  ['{"currentChannel":"beta"}', false, 'prod'],
])('reads the selected channel from %s', (text, isPackaged, channel) => {
  writeFileSync(join(folder, 'channel-settings.json'), text)
  expect(readChannelSettings(folder, 'prod', isPackaged).currentChannel).toBe(channel)
})

it('keeps other settings when it stores a channel', () => {
  writeFileSync(join(folder, 'channel-settings.json'), '{"currentChannel":"beta","note":1}')
  const settings = readChannelSettings(folder, 'prod', true)
  writeChannelSettings(folder, { ...settings, currentChannel: 'prod' })
  expect(readChannelSettings(folder, 'beta', true)).toEqual({ currentChannel: 'prod', note: 1 })
})

it('accepts only loopback addresses for test updates', () => {
  const settings = {
    updateFeedUrl: 'http://127.0.0.1:8080/feed',
    channelsConfigUrl: 'http://updates.example/channels.json',
    disableTelemetry: 'true',
  }
  writeFileSync(join(folder, 'e2e-config.json'), JSON.stringify(settings))
  expect(readTesterSettingsFile(folder)).toEqual({
    updateFeedUrl: 'http://127.0.0.1:8080/feed',
    disableTelemetry: false,
  })
})
