// Facts about the installed app. They are read before all other code of the shell runs.
import { join } from 'node:path'
import { app } from 'electron'
import { BUNDLE_ORIGIN } from './bundle'
import { composeDeployment } from './deployment'
import { getManifestPartnerId, isTestBuild } from './edition'
import { readPackageManifest } from './package-manifest'
import { readTesterSettingsFile, type TesterSettings } from './tester-settings'

/** The folder of the shell's scripts. The folder of the pages is next to it. */
const scriptFolder = import.meta.dirname
export const manifest = readPackageManifest(scriptFolder, app.isPackaged)

export const version = manifest.version ?? app.getVersion()
export const partner = getManifestPartnerId(manifest)
export const acceptsTesterSettings = isTestBuild(manifest, app.isPackaged)
/**
 * Whether windows open their developer tools, and requests for files of the pages are logged. On in runs from source
 * unless `--no-debug` is set, and in installed apps only with `--debug`.
 */
export const isDebugMode = app.isPackaged
  ? process.argv.includes('--debug')
  : !process.argv.includes('--no-debug')
export const deployment = composeDeployment(
  manifest.deployment,
  app.isPackaged ? undefined : process.env.VANTRI_DEPLOYMENT,
)
export const appUserModelId = manifest.appId ?? deployment.appUserModelId

export const preloadScript = join(scriptFolder, 'preload.cjs')
/** The folder of the built pages. */
export const builtPagesFolder = join(scriptFolder, '../renderer')
/** The origin of the pages: the bundle, or the development server. */
export const pageOrigin = app.isPackaged ? BUNDLE_ORIGIN : new URL(deployment.pages).origin

// --- settings in the data folder --------------------------------------------------------------------------

let settings: TesterSettings | undefined

/**
 * Returns the tester settings; empty in builds that don't accept them. Call it only after the path of the data folder
 * is set.
 */
export function getTesterSettings(): TesterSettings {
  settings ??= acceptsTesterSettings ? readTesterSettingsFile(app.getPath('userData')) : {}
  return settings
}

/** Telemetry can only be disabled in builds for testers. */
export function isTelemetryDisabled(): boolean {
  return (
    acceptsTesterSettings &&
    (manifest.disableTelemetry === true || getTesterSettings().disableTelemetry === true)
  )
}
