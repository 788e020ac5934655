// Reads the `package.json` of the installed app.
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { DeploymentChanges } from './deployment'
import { logToMainPage } from './log'

export interface PackageManifest {
  version?: string
  /** The release channel for which the app was built. */
  buildEnv?: string
  /** The partner whose edition this is. */
  partnerId?: string
  /** The bucket with the releases of the partner's edition. */
  partnerBucket?: string
  appId?: string
  disableTelemetry?: boolean
  /** Settings that replace the defaults in `deployment.json`. */
  deployment?: DeploymentChanges
  build?: { extraMetadata?: Pick<PackageManifest, 'buildEnv' | 'partnerId' | 'partnerBucket'> }
}

/**
 * Reads the manifest. In an installed app it is one folder above the scripts, in a run from source it may be next to
 * them.
 */
export function readPackageManifest(scripts: string, isPackaged: boolean): PackageManifest {
  const folders = isPackaged ? [join(scripts, '..'), scripts] : [scripts]
  const file = folders.map(folder => join(folder, 'package.json')).find(path => existsSync(path))
  if (!file) return {}
  try {
    return JSON.parse(readFileSync(file, 'utf8'))
  } catch (error) {
    logToMainPage(`Failed to read package.json: ${error}`)
    return {}
  }
}
