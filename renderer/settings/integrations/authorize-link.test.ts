import { expect, it } from 'vitest'
import { deployment } from '@/core/platform/deployment'
import { getIntegrationAuthorizationUrl } from './authorize-link'

it.each([
  ['app.vantri.example', 'us', 'uk'],
  ['bundle', 'us', 'uk'],
  ['app.vantri.co.uk', 'uk', 'uk'],
  ['new-phone-staging.vantri.example', 'staging', 'staging'],
  ['a.b-staging.vantri.example', 'us', 'uk'],
  ['change-42.preview.vantri.example', 'staging', 'staging'],
  ['a.b.preview.vantri.example', 'us', 'uk'],
  ['localhost:3000', 'staging', 'staging'],
] as const)(
  'at %s a practice goes to the gateway %s, and for Brisala to %s',
  (host, defaultGateway, brisalaGateway) => {
    const pageLocation = { host, hostname: host.replace(/:.*/, '') }
    const getUrl = (partner: string) => getIntegrationAuthorizationUrl(partner, 'a/b?c', pageLocation)
    const buildUrl = (gateway: keyof typeof deployment.partnerGateways, partner: string) =>
      `${deployment.partnerGateways[gateway]}/${partner}/authorize?agent_id=a%2Fb%3Fc`
    expect([
      getUrl('jane'),
      getUrl('eyefinity'),
      getUrl('brisala'),
      getUrl('kolla'),
      getUrl('unknown'),
    ]).toEqual([
      buildUrl(defaultGateway, 'jane'),
      buildUrl(defaultGateway, 'eyefinity'),
      buildUrl(brisalaGateway, 'brisala'),
      undefined,
      undefined,
    ])
  },
)
