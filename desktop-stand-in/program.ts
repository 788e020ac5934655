// The location and the manifest of the running program.
import { existsSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { readLaunchSettings } from './launcher-messages'

interface Manifest {
  name?: string
  productName?: string
  version?: string
}

export const settings = readLaunchSettings()

/** The operating system whose behaviour the stand-in reproduces. */
export const platform = settings.machine?.platform ?? process.platform

/**
 * Read while this module loads, because `run.ts` later removes arguments from `process.argv`.
 */
export const entry = process.argv[2] ?? ''

/**
 * An installed program is found by its resources folder, any other by the folder of its entry
 * file.
 */
export const programFolder = settings.resources ? findInstalled(settings.resources) : dirname(entry)

export const manifest: Manifest = readManifest(programFolder)

export const electronVersion = readManifest(findElectron()).version ?? ''

/**
 * The archive is preferred if both it and an `app` folder exist.
 */
function findInstalled(resources: string): string {
  const archive = join(resources, 'app.asar')
  return existsSync(archive) ? archive : join(resources, 'app')
}

function findElectron(): string {
  return join(import.meta.dirname, '../node_modules/electron')
}

/**
 * A missing `package.json` gives an empty manifest, so readers must expect each field to be
 * undefined. Malformed JSON throws.
 */
function readManifest(folder: string): Manifest {
  const file = join(folder, 'package.json')
  return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {}
}
