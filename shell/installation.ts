// What is installed here, settled before anything else of the shell runs.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { app } from 'electron'
import { BUNDLE_ORIGIN } from './bundle'
import { findBuildChannel, readCurrentChannel } from './channels'
import { composeDeployment } from './deployment'
import { getPartner, isTestBuild } from './edition'
import { readManifest } from './manifest'

/** The folder of the shell's scripts; the pages' folder stands beside it. */
const scripts = import.meta.dirname
const manifest = readManifest(scripts, app.isPackaged)

export const version = manifest.version ?? app.getVersion()
export const partner = getPartner(manifest)
export const buildChannel = findBuildChannel(manifest, app.isPackaged)
export const isForTests = isTestBuild(manifest, app.isPackaged)
/** On in every run from source, unless it is to be like a person's: windows then open their developer tools. */
export const isDebugMode = app.isPackaged
  ? process.argv.includes('--debug')
  : !process.argv.includes('--no-debug')
export const deployment = composeDeployment(
  manifest.deployment,
  app.isPackaged ? undefined : process.env.VANTRI_DEPLOYMENT,
)
export const appUserModelId = manifest.appId ?? deployment.appUserModelId

export const preloadScript = join(scripts, 'preload.cjs')
export const bundleFolder = join(scripts, '../renderer')
/** Where the pages come from: the bundle, or a server on this machine that is told of every edit. */
export const pageOrigin = app.isPackaged ? BUNDLE_ORIGIN : new URL(deployment.pages).origin

// --- what the data folder adds, once it is settled --------------------------------------------------------

let currentChannel: string | undefined
let isSilent: boolean | undefined

/** The release channel that this installation follows. */
export function getCurrentChannel(): string {
  currentChannel ??= readCurrentChannel(app.getPath('userData'), buildChannel, app.isPackaged)
  return currentChannel
}

/** Only builds for testers can be told to report nothing. */
export function isTelemetryDisabled(): boolean {
  isSilent ??=
    isForTests && (manifest.disableTelemetry === true || readTestSettings().disableTelemetry === true)
  return isSilent
}

function readTestSettings(): { disableTelemetry?: unknown } {
  try {
    return Object(JSON.parse(readFileSync(join(app.getPath('userData'), 'e2e-config.json'), 'utf8')))
  } catch {
    return {}
  }
}
