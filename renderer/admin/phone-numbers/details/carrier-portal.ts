// Addresses of the pages that carriers have for a number.
import { deployment } from '@/core/platform/deployment'

interface CarriedNumber {
  provider: string | null | undefined
  /** The number's id at the carrier. */
  remoteId: string | null | undefined
  number: string
}

/** Returns `undefined` if the carrier has no such page, or if its address is missing in the deployment settings. */
export function getCarrierPageUrl({ provider, remoteId, number }: CarriedNumber): string | undefined {
  const { accountId, portals } = deployment.carriers
  const at = (portal: keyof typeof portals, path: string) =>
    portals[portal] ? portals[portal] + path : undefined
  switch (provider) {
    case 'Bandwidth':
    case 'Bandwidth UP':
      return accountId && number
        ? at('Bandwidth', `/portal/r/a/${accountId}/numbers/details/${number}`)
        : undefined
    case 'Telnyx':
      return remoteId ? at('Telnyx', `/#/numbers/my-numbers/${encodeURIComponent(remoteId)}`) : undefined
    case 'Voip Innovations':
      return at('Voip Innovations', '/DIDs/Management.aspx')
    default:
      return undefined
  }
}
