// Hooks for everything that depends on the partner. Screens use them instead of comparing partner keys. The call
// popup imports this file but not the client of the service, so the hooks only read the stored session.
import { useMemo } from 'react'
import { deployment } from '@/core/platform/deployment'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { useAtomSlice } from '@/core/storage/atom-slice'
import type { IconComponent } from '../icons/icon-component'
import { getDesktopPlatform } from './desktop-platform'
import { type ContactPatientIdProperty, getPartnerBranding, type PartnerBranding } from './partner-brandings'
import { usePartnerKey } from './use-partner-key'

const PRODUCT_NAME = 'Vantri'

export function usePartnerBranding(): PartnerBranding {
  const branding = getPartnerBranding(usePartnerKey())
  const deepLinkPattern = useAtomSlice(
    userSessionDataAtom,
    session => session.pbx?.partner?.deep_link_pattern,
  )
  return useMemo(
    () => (deepLinkPattern ? { ...branding, deepLinkPattern } : branding),
    [branding, deepLinkPattern],
  )
}

export function useHasPartnerBranding(): boolean {
  return usePartnerKey() !== ''
}

export function usePartnerLogo(): IconComponent {
  return usePartnerBranding().logo
}

export function usePopupLogo(): IconComponent {
  return usePartnerBranding().popupLogo
}

export function useDesktopAppName(): string {
  return usePartnerBranding().desktopAppName ?? PRODUCT_NAME
}

export function useDesktopInstallerUrl(): string {
  const { desktopAppInstallers } = usePartnerBranding()
  const platform = getDesktopPlatform()
  return (platform && desktopAppInstallers?.[platform]) ?? deployment.links.desktopAppDownload
}

/** Returns the feature flag of the PBX. Without a flag, texting is hidden in both `morvane` editions only. */
export function useShowTexting(): boolean {
  const partnerKey = usePartnerKey()
  const isOffered = useAtomSlice(userSessionDataAtom, session => session.pbx?.features.show_texting)
  return typeof isOffered === 'boolean' ? isOffered : !partnerKey.startsWith('morvane')
}

export function useExternalIdField(): ContactPatientIdProperty {
  const { externalIdFieldBySelvane: fields } = usePartnerBranding()
  const isSelvane = useAtomSlice(userSessionDataAtom, session => session.pbx?.features.is_selvane)
  if (!fields) return 'external_id_value'
  return isSelvane ? fields.selvane : fields.nonSelvane
}
