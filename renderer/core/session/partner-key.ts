// The practice-software partner whose edition this is, or whose PBX.
import { getBridge } from '@/core/platform/platform'

/** The empty text stands for the standard edition. */
const PARTNER_KEYS = ['halvoro', 'morvane', 'morvane-elvio', 'brisala', 'tiblen', ''] as const
export type PartnerKey = (typeof PARTNER_KEYS)[number]

function isPartnerKey(value: unknown): value is PartnerKey {
  return PARTNER_KEYS.some(key => key === value)
}

/** The edition of the desktop app counts before the partner of the PBX. */
export function resolvePartnerKey(
  shellPartnerId: string | null | undefined,
  pbxPartnerKey: string | null | undefined,
): PartnerKey {
  if (shellPartnerId && isPartnerKey(shellPartnerId)) return shellPartnerId
  return isPartnerKey(pbxPartnerKey) ? pbxPartnerKey : ''
}

export function hasShellPartnerId(): boolean {
  return getBridge()?.getPartnerId !== undefined
}

/** Null in a browser, and when the shell gives no answer that is known here. */
export async function getPartnerIdFromShell(): Promise<PartnerKey | null> {
  try {
    const id = await getBridge()?.getPartnerId()
    if (id === undefined) return null
    if (!id || id === 'default') return ''
    return isPartnerKey(id) ? id : null
  } catch (error) {
    console.warn('Cannot read the partner id from the shell:', error)
    return null
  }
}

export async function getPartnerId(): Promise<PartnerKey> {
  return (await getPartnerIdFromShell()) ?? ''
}
