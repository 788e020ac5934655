// Decides whether a version must or should be updated, by the requirements of its release channel.
import type { UpdateRequirement } from '../../bridge/updates'
import type { Machine } from '../machine'
import type { ListedChannel } from './channel-list'
import { getValidIsoDate, getValidVersion, isVersionLower } from './versions'

export type UpdateRequirementWithoutRevision = Omit<UpdateRequirement, 'revision'>

export function createUpdateRequirement(
  currentVersion: string,
  requirements:
    | Pick<ListedChannel, 'recommendedVersion' | 'minimumVersion' | 'requiredBy'>
    | null
    | undefined,
  downloadUrl: string | null,
): UpdateRequirementWithoutRevision {
  // Without a valid version there is nothing to compare, so no update is required.
  const validRequirements = getValidVersion(currentVersion) ? requirements : undefined
  const recommendedVersion = getValidVersion(validRequirements?.recommendedVersion)
  const minimumVersion = getValidVersion(validRequirements?.minimumVersion)
  const level = isVersionLower(currentVersion, minimumVersion)
    ? 'required'
    : isVersionLower(currentVersion, recommendedVersion)
      ? 'recommended'
      : 'none'
  const requiredBy = getValidIsoDate(validRequirements?.requiredBy)
  return { level, currentVersion, recommendedVersion, minimumVersion, requiredBy, downloadUrl }
}

const FIRST_SUPPORTED_MACOS = 13

/** Returns whether new releases run on this computer. Users of other computers are not asked to update. */
export function canRunNewReleases({ platform, arch, version }: Machine, isTranslated: boolean): boolean {
  if (arch === 'ia32') return false
  if (platform !== 'darwin') return true
  return Number.parseInt(version, 10) >= FIRST_SUPPORTED_MACOS && (arch !== 'x64' || isTranslated)
}
