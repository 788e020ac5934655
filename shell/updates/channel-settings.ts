// The release channel for which the app was built, and the one that is selected on this computer.
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { logToMainPage } from '../log'
import type { PackageManifest } from '../package-manifest'

export interface ChannelSettings {
  currentChannel: string
  /** As ISO 8601; missing until the first switch. */
  lastSwitched?: string
}

export function readBuildChannelFromManifest(
  { buildEnv, build }: PackageManifest,
  isPackaged: boolean,
  channels: ReadonlyMap<string, unknown>,
): string {
  if (!isPackaged) return 'dev'
  const name = buildEnv ?? build?.extraMetadata?.buildEnv ?? ''
  return channels.has(name) ? name : 'prod'
}

/** Returns the stored settings. Without any, and always in a run from source, the channel of the build is selected. */
export function readChannelSettings(
  dataFolder: string,
  buildChannel: string,
  isPackaged: boolean,
): ChannelSettings {
  if (!isPackaged) return { currentChannel: buildChannel }
  try {
    const settings = JSON.parse(readFileSync(getFilePath(dataFolder), 'utf8'))
    if (typeof settings.currentChannel === 'string') {
      logToMainPage(`Loaded saved channel settings: ${settings.currentChannel}`)
      return settings
    }
  } catch {
    // The file doesn't exist yet, or it is invalid.
  }
  logToMainPage(`No cached settings found, defaulting to build type: ${buildChannel}`)
  return { currentChannel: buildChannel }
}

export function writeChannelSettings(dataFolder: string, settings: ChannelSettings): void {
  try {
    mkdirSync(dataFolder, { recursive: true })
    writeFileSync(getFilePath(dataFolder), JSON.stringify(settings, null, 2))
  } catch (error) {
    logToMainPage(`Failed to save channel settings: ${error}`)
  }
}

const getFilePath = (dataFolder: string) => join(dataFolder, 'channel-settings.json')
