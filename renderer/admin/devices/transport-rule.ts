// Only UDP reaches a secondary host.

/** What is wrong with the two together, in the words of the service, which refuses them as well. */
export function checkTransport(transport: string, serverGroupHost: string): string | undefined {
  const host = serverGroupHost.trim()
  const needsPrimary = transport === 'TCP' || transport === 'TLS'
  if (host === 'secondary') {
    if (!transport) return 'A compatible transport with a secondary server group host must be provided.'
    return needsPrimary
      ? `The Transport selection (${transport}) is not compatible with a secondary server group host.`
      : undefined
  }
  return needsPrimary && host !== 'primary'
    ? `The Transport selection (${transport}) requires a primary server group host.`
    : undefined
}
