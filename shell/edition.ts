// Each partner has its own edition of the app, which runs beside the standard one.
import type { PackageManifest } from './package-manifest'

/** Returns the ID of the partner whose edition this is, or null in the standard edition. */
export function getManifestPartnerId({ partnerId }: PackageManifest): string | null {
  return partnerId && partnerId !== 'default' ? partnerId : null
}

/**
 * Returns whether this is a build for testers: an installed `dev` or `nightly` release. Other builds don't accept
 * tester settings, which would be unsafe there.
 */
export function isTestBuild({ buildEnv }: PackageManifest, isPackaged: boolean): boolean {
  return isPackaged && (buildEnv === 'dev' || buildEnv === 'nightly')
}
