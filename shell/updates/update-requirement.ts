// Determines whether the running version must or should be updated, and reports each result to the main page.
import { app } from 'electron'
import type { UpdateRequirement } from '../../bridge/updates'
import { addBreadcrumb } from '../crash-reports'
import { version } from '../installation'
import { logToMainPage } from '../log'
import { machine } from '../machine'
import { sendToMainWindow } from '../main-window'
import { fetchCurrentListedChannel, getCurrentChannelInstallerUrl } from './release-channels'
import {
  canRunNewReleases,
  createUpdateRequirement,
  type UpdateRequirementWithoutRevision,
} from './version-requirement'

/**
 * The last result sent to the main window, undefined until a refresh has finished as the latest
 * one. It is also the fallback when a refetch can't load the list.
 */
let stored: UpdateRequirement | undefined
let pendingRequirement: Promise<UpdateRequirement> | undefined
/**
 * Rises by one with each stored result, so the first has revision 1. Revision 0 marks a result
 * that was never stored.
 */
let revision = 0

export async function getUpdateRequirement(): Promise<UpdateRequirement> {
  return (
    stored ?? (await pendingRequirement) ?? { ...createUpdateRequirement(version, null, null), revision: 0 }
  )
}

/**
 * Determines the requirement again. `refetch` loads the list of channels again; otherwise a pending request is used.
 */
export function refreshUpdateRequirement(options: { refetch: boolean }): Promise<UpdateRequirement> {
  // The callback can name `request` before its assignment, because `refresh` calls it only after
  // an await.
  const request = refresh(options, () => pendingRequirement === request)
  pendingRequirement = request
  return request
}

async function refresh(
  { refetch }: { refetch: boolean },
  isLatest: () => boolean,
): Promise<UpdateRequirement> {
  const requirement = await determineRequirement(refetch)
  // If a second refresh starts while this one is running, this one stores and sends nothing. It
  // returns what is stored by then, or its own result with revision 0.
  if (!isLatest()) return stored ?? { ...requirement, revision: 0 }
  const { level, recommendedVersion, minimumVersion } = requirement
  // Has to run before `stored` is replaced. An unchanged level isn't logged again, but the result
  // is still sent.
  if (level !== stored?.level) {
    logToMainPage(
      `Update requirement: ${level} (current ${version}, recommended ${recommendedVersion}, minimum ${minimumVersion})`,
    )
    addBreadcrumb('autoupdate', 'update-requirement', { level, recommendedVersion, minimumVersion })
  }
  revision += 1
  stored = { ...requirement, revision }
  sendToMainWindow('update:requirement', stored)
  return stored
}

async function determineRequirement(refetch: boolean): Promise<UpdateRequirementWithoutRevision> {
  const channel = app.isPackaged ? await fetchCurrentListedChannel({ refetch }) : null
  // If the list can't be loaded, the last known requirement applies.
  if (channel === undefined && refetch && stored) return stored
  const requirement = createUpdateRequirement(version, channel, getCurrentChannelInstallerUrl())
  const canUpdate = canRunNewReleases(machine, app.runningUnderARM64Translation)
  // Only the level is replaced: on macOS 12.7, a version below the minimum gets 'none' but keeps
  // its version fields and download address.
  return canUpdate ? requirement : { ...requirement, level: 'none' }
}
