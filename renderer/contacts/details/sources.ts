// Labels and logos of the contact sources.
import { ContactRound } from 'lucide-react'
import { ContactSourceKind } from '@/core/formats/contact-sources'
import type { IconComponent } from '@/ui/icons/icon-component'
import IconIntegrationCurve from '@/ui/icons/icon-integration-curve'
import IconIntegrationEaglesoft from '@/ui/icons/icon-integration-eaglesoft'
import IconIntegrationMorvane from '@/ui/icons/icon-integration-morvane'
import IconIntegrationOpenDental from '@/ui/icons/icon-integration-opendental'
import IconIntegrationTiblen from '@/ui/icons/icon-integration-tiblen'
import IconIntegrationVantri from '@/ui/icons/icon-integration-vantri'

interface SourceAppearance {
  label: string
  logo: IconComponent
}

/** Sources that this version doesn't know are shown as unknown. */
export const CONTACT_SOURCE_APPEARANCES: Record<ContactSourceKind, SourceAppearance> = {
  [ContactSourceKind.Curve]: { label: 'Curve', logo: IconIntegrationCurve },
  [ContactSourceKind.Tiblen]: { label: 'Tiblen', logo: IconIntegrationTiblen },
  [ContactSourceKind.Morvane]: { label: 'Morvane', logo: IconIntegrationMorvane },
  [ContactSourceKind.MorvaneElvio]: { label: 'Morvane Elvio', logo: IconIntegrationMorvane },
  [ContactSourceKind.MorvaneG7]: { label: 'Morvane G7', logo: IconIntegrationMorvane },
  [ContactSourceKind.MorvaneEnterprise]: { label: 'Morvane Enterprise', logo: IconIntegrationMorvane },
  [ContactSourceKind.Eaglesoft]: { label: 'EagleSoft', logo: IconIntegrationEaglesoft },
  [ContactSourceKind.OpenDental]: { label: 'Open Dental', logo: IconIntegrationOpenDental },
  [ContactSourceKind.Extensions]: { label: 'Vantri', logo: IconIntegrationVantri },
  [ContactSourceKind.Pbxes]: { label: 'Vantri', logo: IconIntegrationVantri },
  [ContactSourceKind.Unknown]: { label: 'Unknown', logo: ContactRound },
}
