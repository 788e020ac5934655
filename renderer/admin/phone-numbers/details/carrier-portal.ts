// Addresses of the pages that carriers have for a number.
import { deployment } from '@/core/platform/deployment'

interface CarrierNumber {
  provider: string | null | undefined
  /** The number's id at the carrier. */
  remoteId: string | null | undefined
  number: string
}

/** Returns `undefined` if the carrier has no page for the number, or the deployment settings lack its address. */
export function getCarrierPageUrl({ provider, remoteId, number }: CarrierNumber): string | undefined {
  const { accountId, portals } = deployment.carriers
  const getPortalUrl = (portal: keyof typeof portals, path: string) =>
    portals[portal] ? portals[portal] + path : undefined
  switch (provider) {
    case 'Bandwidth':
    case 'Bandwidth UP':
      return accountId && number
        ? getPortalUrl('Bandwidth', `/portal/r/a/${accountId}/numbers/details/${number}`)
        : undefined
    case 'Telnyx':
      return remoteId
        ? getPortalUrl('Telnyx', `/#/numbers/my-numbers/${encodeURIComponent(remoteId)}`)
        : undefined
    case 'Voip Innovations':
      return getPortalUrl('Voip Innovations', '/DIDs/Management.aspx')
    default:
      return undefined
  }
}
