// The differences between the partner editions: logos, theme, desktop app and the IDs of patients.
import { deployment } from '@/core/platform/deployment'
import type { PartnerKey } from '@/core/session/partner-key'
import type { IconComponent } from '../icons/icon-component'
import type { PartnerThemeName } from '../theme/themes'
import {
  BRISALA_LOGO_DESIGN,
  createLogoComponent,
  createPopupLogoComponent,
  HALVORO_LOGO_DESIGN,
  MORVANE_ELVIO_LOGO_DESIGN,
  MORVANE_LOGO_DESIGN,
  TIBLEN_LOGO_DESIGN,
  VANTRI_LOGO_DESIGN,
  VantriLogo,
} from './partner-logo'

/**
 * The property of a contact that contains the patient's ID. Some practices identify a patient by the ID of the
 * guarantor, who pays the bills, such as a child's parent.
 */
export type ContactPatientIdProperty = 'external_id_value' | 'guarantor_external_id'

export interface PartnerBranding {
  /** Absent in the standard edition. */
  partnerKey?: PartnerKey
  logo: IconComponent
  popupLogo: IconComponent
  theme: PartnerThemeName
  desktopAppName?: string
  desktopAppInstallers?: { mac: string; windows: string }
  /** The field with the patient's ID in the partner's software. It depends on the platform generation of the PBX. */
  externalIdFieldBySelvane?: { selvane: ContactPatientIdProperty; nonSelvane: ContactPatientIdProperty }
  /** URL pattern that opens a patient's record. It comes from the data of the PBX and is never set in this file. */
  deepLinkPattern?: string
}

const STANDARD_BRANDING: PartnerBranding = {
  logo: VantriLogo,
  popupLogo: createPopupLogoComponent(VANTRI_LOGO_DESIGN),
  theme: 'standard',
}

const MORVANE_COLOR = '#7d62d3'

const PARTNER_BRANDINGS: Record<Exclude<PartnerKey, ''>, PartnerBranding> = {
  halvoro: {
    partnerKey: 'halvoro',
    logo: VantriLogo,
    popupLogo: createPopupLogoComponent(HALVORO_LOGO_DESIGN),
    theme: 'halvoro',
    externalIdFieldBySelvane: { selvane: 'external_id_value', nonSelvane: 'guarantor_external_id' },
  },
  morvane: {
    partnerKey: 'morvane',
    logo: createLogoComponent(MORVANE_LOGO_DESIGN, MORVANE_COLOR),
    popupLogo: createPopupLogoComponent(MORVANE_LOGO_DESIGN, '#fff'),
    theme: 'morvane',
    desktopAppName: 'Morvane Phones',
    desktopAppInstallers: getInstallerUrls('morvane', 'Morvane+Phones'),
  },
  'morvane-elvio': {
    partnerKey: 'morvane-elvio',
    logo: createLogoComponent(MORVANE_ELVIO_LOGO_DESIGN, MORVANE_COLOR),
    popupLogo: createPopupLogoComponent(MORVANE_ELVIO_LOGO_DESIGN, '#fff'),
    theme: 'morvane',
    desktopAppName: 'Morvane Elvio Phones',
    desktopAppInstallers: getInstallerUrls('morvane-elvio', 'Morvane+Elvio+Phones'),
  },
  brisala: {
    partnerKey: 'brisala',
    logo: createLogoComponent(BRISALA_LOGO_DESIGN, '#128f85'),
    popupLogo: createPopupLogoComponent(BRISALA_LOGO_DESIGN, '#fff'),
    theme: 'brisala',
  },
  tiblen: {
    partnerKey: 'tiblen',
    logo: createLogoComponent(TIBLEN_LOGO_DESIGN, '#d9541c'),
    popupLogo: createPopupLogoComponent(TIBLEN_LOGO_DESIGN, '#fff'),
    theme: 'tiblen',
  },
}

/** Returns the branding of the given partner, or the standard one for an empty key. */
export function getPartnerBranding(key: PartnerKey): PartnerBranding {
  return key ? PARTNER_BRANDINGS[key] : STANDARD_BRANDING
}

function getInstallerUrls(edition: string, name: string) {
  const folder = `${deployment.links.partnerDownloads}/${edition}`
  return { mac: `${folder}/${name}.dmg`, windows: `${folder}/${name}+Setup.exe` }
}
