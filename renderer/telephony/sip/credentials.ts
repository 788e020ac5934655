import type { SipConnectionInfo } from '@/core/service/extensions'

/** Whether a client that registered with the one need not register anew for the other. */
export function sameSipCredentials(one: SipConnectionInfo, other: SipConnectionInfo): boolean {
  return describe(one) === describe(other)
}

/** The order of the servers says nothing. */
function describe({ domain, display_name, username, password, registration_servers }: SipConnectionInfo) {
  const servers = registration_servers.map(server => `${server.sip_host}:${server.sip_port}`).toSorted()
  return JSON.stringify([domain, display_name, username, password, servers])
}

export function hasRegistrationServers(info: SipConnectionInfo): boolean {
  return Array.isArray(info.registration_servers) && info.registration_servers.length > 0
}

/** Any of them; the page's address may name one by its place in the list: `?useInstance=2`. */
export function chooseRegistrationServer({ registration_servers: servers }: SipConnectionInfo): string {
  const wanted = new URLSearchParams(location.search).get('useInstance')
  const index = wanted === null ? Math.floor(Math.random() * servers.length) : Number.parseInt(wanted, 10)
  const server = servers[index] ?? servers[0]
  if (!server) throw new Error('No SIP registration servers available')
  return server.sip_host
}
