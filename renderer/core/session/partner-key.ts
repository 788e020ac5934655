// The practice-software partner whose edition this is, or whose PBX.
import { getBridge } from '@/core/platform/platform'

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

/** The edition of the desktop app counts before the partner of the PBX. */
export function resolvePartnerKey(
  shellPartnerId: string | null | undefined,
  pbxPartnerKey: string | null | undefined,
): PartnerKey {
  if (shellPartnerId && isPartnerKey(shellPartnerId)) return shellPartnerId
  return isPartnerKey(pbxPartnerKey) ? pbxPartnerKey : PartnerKey.Default
}

export function hasShellPartnerId(): boolean {
  return getBridge()?.getPartnerId !== undefined
}

/** Null in a browser, and when the shell gives no answer that is known here. */
export async function getPartnerIdFromShell(): Promise<PartnerKey | null> {
  try {
    const id = await getBridge()?.getPartnerId()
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
