// Each partner has its own edition of the app, which runs beside the standard one.
import type { Manifest } from './manifest'

/** Returns the partner of this edition, or null in the standard edition. */
export function getPartner({ partnerId }: Manifest): string | null {
  return partnerId && partnerId !== 'default' ? partnerId : null
}

/**
 * Returns whether this is a build for testers. Only these accept the settings in `test-settings.ts`, which would be
 * unsafe in a release.
 */
export function isTestBuild({ buildEnv }: Manifest, isPackaged: boolean): boolean {
  return isPackaged && (buildEnv === 'dev' || buildEnv === 'nightly')
}
