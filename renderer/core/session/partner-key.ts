// The practice software partner of this edition of the app, or of the PBX.
import { getShellBridge } from '@/core/platform/platform'

export const PartnerKey = {
  Halvoro: 'halvoro',
  Morvane: 'morvane',
  'Morvane-Elvio': 'morvane-elvio',
  Brisala: 'brisala',
  Tiblen: 'tiblen',
  /** The standard edition. */
  Default: '',
} as const
export type PartnerKey = (typeof PartnerKey)[keyof typeof PartnerKey]

function isPartnerKey(value: unknown): value is PartnerKey {
  return Object.values(PartnerKey).some(key => key === value)
}

/** Returns the partner of the desktop app's edition or, in the standard edition, that of the PBX. */
export function resolvePartnerKey(
  shellPartnerId: string | null | undefined,
  pbxPartnerKey: string | null | undefined,
): PartnerKey {
  if (shellPartnerId && isPartnerKey(shellPartnerId)) return shellPartnerId
  return isPartnerKey(pbxPartnerKey) ? pbxPartnerKey : PartnerKey.Default
}

export function hasShellPartnerId(): boolean {
  return getShellBridge()?.getPartnerId !== undefined
}

/** Returns null in a browser, after an error, and for an unknown partner. */
export async function getPartnerIdFromShell(): Promise<PartnerKey | null> {
  try {
    const id = await getShellBridge()?.getPartnerId()
    if (id === undefined) return null
    if (!id || id === 'default') return PartnerKey.Default
    return isPartnerKey(id) ? id : null
  } catch (error) {
    console.warn('Cannot read the partner id from the shell:', error)
    return null
  }
}

export async function getPartnerId(): Promise<PartnerKey> {
  return (await getPartnerIdFromShell()) ?? PartnerKey.Default
}
