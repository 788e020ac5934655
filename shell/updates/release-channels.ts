// The release channels: which of them can be followed, and which one this installation follows.
import { app } from 'electron'
import type { ChannelDebugInfo, ChannelValidation, ReleaseChannel, UpdaterStatus } from '../../bridge/updates'
import { manifest, testSettings, version } from '../installation'
import { log } from '../log'
import { machine } from '../machine'
import { bucket, fetchFile, getFileAddress } from './bucket'
import { type ChannelList, type ListedChannel, readChannelList, USUAL_CHANNELS } from './channel-list'
import {
  type ChannelSettings,
  findBuildChannel,
  readChannelSettings,
  writeChannelSettings,
} from './channel-settings'

const MISSING: ChannelValidation = { exists: false, version: null }

let channels: ChannelList = USUAL_CHANNELS
let settings: ChannelSettings | undefined

export function getBuildChannel(): string {
  return findBuildChannel(manifest, app.isPackaged, channels)
}

/** Not before the data folder is settled. */
function getSettings(): ChannelSettings {
  settings ??= readChannelSettings(app.getPath('userData'), getBuildChannel(), app.isPackaged)
  return settings
}

export function getCurrentChannel(): string {
  return getSettings().currentChannel
}

/** Until the next start, unless it is saved. */
export function followChannel(name: string): void {
  settings = { ...getSettings(), currentChannel: name }
}

export function saveChannel(): void {
  settings = { ...getSettings(), lastSwitched: new Date().toISOString() }
  writeChannelSettings(app.getPath('userData'), settings)
}

export function findChannel(name: string): ReleaseChannel | undefined {
  return channels.get(name)
}

export function describeChannelForDebugging(): ChannelDebugInfo {
  const { currentChannel, lastSwitched = null } = getSettings()
  return { buildType: getBuildChannel(), currentChannel, lastSwitched }
}

export function describeUpdater(): UpdaterStatus {
  const current = getCurrentChannel()
  const { displayName, s3Path } = findChannel(current) ?? { displayName: current, s3Path: '' }
  const buildType = getBuildChannel()
  // An older release of another channel is an update, too.
  const facts = { currentVersion: version, allowDowngrade: true, buildType, settingsChannel: current }
  return { ...facts, channel: displayName, s3Path }
}

/** The whole installer, for whoever has to install by hand. */
export function getDownloadAddress(): string | null {
  const channel = getCurrentChannel()
  const suffix = channel === 'prod' ? '' : `-${channel}`
  const name = machine.platform === 'darwin' ? `${app.name}${suffix}.dmg` : `${app.name} Setup${suffix}.exe`
  return getFileAddress(name) ?? null
}

// --- the list of the bucket -------------------------------------------------------------------------------

let listed: ChannelList | undefined
let loads = 0
let loading = Promise.resolve()

export function loadChannels(): Promise<void> {
  loads += 1
  listed = undefined
  loading = load(loads)
  return loading
}

async function load(number: number): Promise<void> {
  const address = bucket && (testSettings().channelsConfigUrl ?? getFileAddress('channels.json'))
  if (!address) {
    console.log('Skipping channel config loading: no valid bucket configured')
    return
  }
  try {
    const { status, text } = await fetchFile(address)
    // A later one has been asked for meanwhile.
    if (number !== loads || status !== 200) return
    const list = readChannelList(text)
    if (!list) {
      console.log('Ignoring channels.json without a valid s3Path for each channel')
      return
    }
    listed = list
    channels = list
  } catch (error) {
    console.log('Failed to load the release channels, using those known before:', error)
  }
}

/** What the bucket says of the followed channel now: null when it lists others, undefined when it has no list. */
export async function readListedChannel({
  refetch,
}: {
  refetch: boolean
}): Promise<ListedChannel | null | undefined> {
  if (refetch) loadChannels()
  let awaited: Promise<void>
  do {
    awaited = loading
    await awaited
  } while (awaited !== loading)
  return listed && (listed.get(getCurrentChannel()) ?? null)
}

// --- which can be followed --------------------------------------------------------------------------------

/** A channel that was announced but has released nothing counts for none. */
export async function validateChannel(name: string): Promise<ChannelValidation> {
  const feed = machine.platform === 'darwin' ? 'latest-mac.yml' : 'latest.yml'
  const versionAddress = getFileAddress(`version/${name}.json`)
  const feedAddress = getFileAddress(`${channels.get(name)?.s3Path}/${feed}`)
  if (!channels.has(name) || !versionAddress || !feedAddress) return MISSING
  try {
    const [file, release] = await Promise.all([fetchFile(versionAddress), fetchFile(feedAddress)])
    if (file.status !== 200 || release.status !== 200) {
      log(`Channel ${name} has no release (version file: ${file.status}, feed: ${release.status})`)
      return MISSING
    }
    const { version, major, minor, patch } = JSON.parse(file.text)
    return { exists: true, version: version || [major, minor, patch].join('.') }
  } catch (error) {
    log(`Failed to validate channel ${name}: ${error}`)
    return MISSING
  }
}

let available: Promise<string[]> | undefined

/** All of them where none could be found: a switch looks again. */
export async function getAvailableChannels(): Promise<ReleaseChannel[]> {
  available ??= detectChannels()
  const names = await available
  // The bucket may only have been away.
  if (names.length === 0) available = undefined
  const found = names.flatMap(name => channels.get(name) ?? [])
  return found.length > 0 ? found : listOffered()
}

async function detectChannels(): Promise<string[]> {
  const checked = await Promise.all(
    listOffered().map(async ({ name }) => ((await validateChannel(name)).exists ? [name] : [])),
  )
  log(`Available channels on ${bucket}: ${checked.flat().join(', ')}`)
  return checked.flat()
}

function listOffered(): ListedChannel[] {
  return [...channels.values()].filter(({ name }) => name !== 'dev' || !app.isPackaged)
}
