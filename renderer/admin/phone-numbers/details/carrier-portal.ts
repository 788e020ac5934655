// The carriers' own pages about a number, for whoever looks after it there.
import { deployment } from '@/core/platform/deployment'

interface CarriedNumber {
  provider: string | null | undefined
  /** The number's id at the carrier. */
  remoteId: string | null | undefined
  number: string
}

/** Nothing where the carrier has no such page, or the deployment does not know where it is. */
export function findCarrierPage({ provider, remoteId, number }: CarriedNumber): string | undefined {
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
