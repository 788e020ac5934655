// What the package of this edition says about itself.
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { DeploymentChanges } from './deployment'
import { log } from './log'

export interface Manifest {
  version?: string
  /** The release channel that the build was made for. */
  buildEnv?: string
  /** The practice-software partner whose edition this is. */
  partnerId?: string
  /** Where the releases of that edition lie. */
  partnerBucket?: string
  appId?: string
  disableTelemetry?: boolean
  /** Settings that this package has in place of the usual ones. */
  deployment?: DeploymentChanges
  build?: { extraMetadata?: Pick<Manifest, 'buildEnv' | 'partnerId' | 'partnerBucket'> }
}

/** An installed app has its manifest above the folder of its scripts, a run from source may have one beside them. */
export function readManifest(scripts: string, isPackaged: boolean): Manifest {
  const places = isPackaged ? [join(scripts, '..'), scripts] : [scripts]
  const file = places.map(place => join(place, 'package.json')).find(path => existsSync(path))
  if (!file) return {}
  try {
    return JSON.parse(readFileSync(file, 'utf8'))
  } catch (error) {
    log(`Failed to read package.json: ${error}`)
    return {}
  }
}
