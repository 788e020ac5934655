// An office allows an integration agent to read its practice software. The page for this is on the gateway of the region
// from which the app was loaded.
import { deployment } from '@/core/platform/deployment'
import { findIntegrationAgentDefinition } from './agent-types'

type Gateway = keyof typeof deployment.partnerGateways

/**
 * Returns the address of the page on which the practice authorizes the agent. Undefined if the software needs no
 * authorization, or if this deployment has no gateway for it.
 */
export function getIntegrationAuthorizationUrl(
  partner: string,
  agentId: string,
  pageLocation: Pick<Location, 'host' | 'hostname'> = location,
): string | undefined {
  const authorization = findIntegrationAgentDefinition(partner)?.authorization
  if (!authorization) return undefined
  const gateway = findGateway(pageLocation)
  const base = deployment.partnerGateways[authorization.isOnlyInUk && gateway === 'us' ? 'uk' : gateway]
  return base && `${base}/${partner}/authorize?agent_id=${encodeURIComponent(agentId)}`
}

function findGateway({ host, hostname }: Pick<Location, 'host' | 'hostname'>): Gateway {
  if (hostname.endsWith('.co.uk')) return 'uk'
  const { webAppDomain, previewDomain } = deployment
  const isStaging = /^[a-z0-9-]+-staging$/.test(getSubdomain(host, webAppDomain))
  const isPreview = /^[^.]+$/.test(getSubdomain(host, previewDomain))
  return isStaging || isPreview || host.startsWith('localhost') ? 'staging' : 'us'
}

/** Returns the part of the host before the domain, or an empty string for a host outside the domain. */
function getSubdomain(host: string, domain: string): string {
  return host.endsWith(`.${domain}`) ? host.slice(0, -domain.length - 1) : ''
}
