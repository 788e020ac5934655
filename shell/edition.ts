// Each partner has an edition of its own, which runs beside the standard one.
import type { Manifest } from './manifest'

/** The partner whose edition this is; null in the standard edition. */
export function getPartner({ partnerId }: Manifest): string | null {
  return partnerId && partnerId !== 'default' ? partnerId : null
}

/** Builds for testers obey settings that would be a danger in anybody else's. */
export function isTestBuild({ buildEnv }: Manifest, isPackaged: boolean): boolean {
  return isPackaged && (buildEnv === 'dev' || buildEnv === 'nightly')
}
