// The service allows only requests from the origin of the web app. So the shell sends the requests of its pages with
// that origin, and changes the allowed origin of the responses.
import type { Deployment } from './deployment'

/** Returns the origin of the web app that belongs to this service address: each region and environment has its own. */
export function getWebAppOrigin(
  address: string,
  { gateways, webAppOrigin }: Pick<Deployment, 'gateways' | 'webAppOrigin'>,
): string {
  if (!URL.canParse(address)) return webAppOrigin
  const { protocol, host, hostname } = new URL(address)
  const gateway = gateways.find(gateway => gateway.host === host)
  return gateway?.webAppOrigin ?? `${protocol}//${hostname.replace(/^api/, 'app')}`
}

export function withAllowOriginHeader(
  headers: Record<string, string[]>,
  origin: string,
): Record<string, string[]> {
  const others = Object.entries(headers).filter(
    ([name]) => name.toLowerCase() !== 'access-control-allow-origin',
  )
  return { ...Object.fromEntries(others), 'Access-Control-Allow-Origin': [origin] }
}
