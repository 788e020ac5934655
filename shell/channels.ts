// The release channel that a build was made for, and the one that this installation follows.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { log } from './log'
import type { Manifest } from './manifest'

const CHANNELS = ['prod', 'beta', 'staging', 'dev', 'internal', 'nightly']

export function findBuildChannel({ buildEnv, build }: Manifest, isPackaged: boolean): string {
  if (!isPackaged) return 'dev'
  const name = buildEnv ?? build?.extraMetadata?.buildEnv ?? ''
  return CHANNELS.includes(name) ? name : 'prod'
}

/** The channel that was chosen on this computer; until then the one of the build. */
export function readCurrentChannel(dataFolder: string, buildChannel: string, isPackaged: boolean): string {
  if (!isPackaged) return buildChannel
  try {
    const { currentChannel } = JSON.parse(readFileSync(join(dataFolder, 'channel-settings.json'), 'utf8'))
    if (typeof currentChannel === 'string') {
      log(`Loaded saved channel settings: ${currentChannel}`)
      return currentChannel
    }
  } catch {
    // Nothing was chosen yet, or nothing that can be read.
  }
  log(`No cached settings found, defaulting to build type: ${buildChannel}`)
  return buildChannel
}
