// The release channel that a build was made for, and the one that was chosen on this computer.
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { log } from '../log'
import type { Manifest } from '../manifest'

export interface ChannelSettings {
  currentChannel: string
  /** ISO 8601; nothing until the first switch. */
  lastSwitched?: string
}

export function findBuildChannel(
  { buildEnv, build }: Manifest,
  isPackaged: boolean,
  channels: ReadonlyMap<string, unknown>,
): string {
  if (!isPackaged) return 'dev'
  const name = buildEnv ?? build?.extraMetadata?.buildEnv ?? ''
  return channels.has(name) ? name : 'prod'
}

/** Until somebody chooses another, it is the channel of the build. */
export function readChannelSettings(
  dataFolder: string,
  buildChannel: string,
  isPackaged: boolean,
): ChannelSettings {
  if (!isPackaged) return { currentChannel: buildChannel }
  try {
    const settings = JSON.parse(readFileSync(nameFile(dataFolder), 'utf8'))
    if (typeof settings.currentChannel === 'string') {
      log(`Loaded saved channel settings: ${settings.currentChannel}`)
      return settings
    }
  } catch {
    // Nothing was chosen yet, or nothing that can be read.
  }
  log(`No cached settings found, defaulting to build type: ${buildChannel}`)
  return { currentChannel: buildChannel }
}

export function writeChannelSettings(dataFolder: string, settings: ChannelSettings): void {
  try {
    mkdirSync(dataFolder, { recursive: true })
    writeFileSync(nameFile(dataFolder), JSON.stringify(settings, null, 2))
  } catch (error) {
    log(`Failed to save channel settings: ${error}`)
  }
}

const nameFile = (dataFolder: string) => join(dataFolder, 'channel-settings.json')
