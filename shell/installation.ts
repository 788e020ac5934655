// What is installed here, settled before anything else of the shell runs.
import { join } from 'node:path'
import { app } from 'electron'
import { BUNDLE_ORIGIN } from './bundle'
import { composeDeployment } from './deployment'
import { getPartner, isTestBuild } from './edition'
import { readManifest } from './manifest'
import { readTestSettings, type TestSettings } from './test-settings'

/** The folder of the shell's scripts; the pages' folder stands beside it. */
const scripts = import.meta.dirname
export const manifest = readManifest(scripts, app.isPackaged)

export const version = manifest.version ?? app.getVersion()
export const partner = getPartner(manifest)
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

let settings: TestSettings | undefined

/** Empty in every build that isn't for testers. */
export function testSettings(): TestSettings {
  settings ??= isForTests ? readTestSettings(app.getPath('userData')) : {}
  return settings
}

/** Only builds for testers can be told to report nothing. */
export function isTelemetryDisabled(): boolean {
  return isForTests && (manifest.disableTelemetry === true || testSettings().disableTelemetry === true)
}
