// Phones can reach a secondary host only through UDP.

/** Returns why transport and host don't fit together, in the wording of the service, which rejects them too. */
export function validateDeviceTransport(transport: string, serverGroupHost: string): string | undefined {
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
