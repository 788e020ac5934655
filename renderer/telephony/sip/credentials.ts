import type { SipConnectionInfo } from '@/core/service/extensions'

/** Returns whether both contain the same credentials and servers, so that no new registration is needed. */
export function sameSipCredentials(first: SipConnectionInfo, second: SipConnectionInfo): boolean {
  return toComparableText(first) === toComparableText(second)
}

/** Returns a text to compare. The order of the servers doesn't matter. */
function toComparableText({
  domain,
  display_name,
  username,
  password,
  registration_servers,
}: SipConnectionInfo) {
  const servers = registration_servers.map(server => `${server.sip_host}:${server.sip_port}`).toSorted()
  return JSON.stringify([domain, display_name, username, password, servers])
}

export function hasRegistrationServers(info: SipConnectionInfo): boolean {
  return Array.isArray(info.registration_servers) && info.registration_servers.length > 0
}

/** Returns the host of a random server. The page's address may select one by its index: `?useInstance=2`. */
export function selectRegistrationServer({ registration_servers: servers }: SipConnectionInfo): string {
  const requestedIndex = new URLSearchParams(location.search).get('useInstance')
  const index =
    requestedIndex === null ? Math.floor(Math.random() * servers.length) : Number.parseInt(requestedIndex, 10)
  const server = servers[index] ?? servers[0]
  if (!server) throw new Error('No SIP registration servers available')
  return server.sip_host
}
