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
] as const)('at %s a practice goes to the gateway %s, and for Brisala to %s', (host, usual, brisala) => {
  const place = { host, hostname: host.replace(/:.*/, '') }
  const find = (partner: string) => getIntegrationAuthorizationUrl(partner, 'a/b?c', place)
  const at = (gateway: keyof typeof deployment.partnerGateways, partner: string) =>
    `${deployment.partnerGateways[gateway]}/${partner}/authorize?agent_id=a%2Fb%3Fc`
  expect([find('jane'), find('eyefinity'), find('brisala'), find('kolla'), find('unknown')]).toEqual([
    at(usual, 'jane'),
    at(usual, 'eyefinity'),
    at(brisala, 'brisala'),
    undefined,
    undefined,
  ])
})
