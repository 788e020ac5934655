// If the connection is lost while a call is being changed, for example put on hold, the response never arrives. The SIP
// library then blocks all other changes of the call for half a minute: it could not be held or transferred, and after a
// change of the network it would stay silent.
import type { UserAgent } from 'sip.js'
import { createSipErrorResponse } from './invalid-requests'

const CHANGES = ['INVITE', 'REFER']

/** Makes all changes of calls fail that were sent over the former connection. Called after a reconnect. */
export function failCallChangesOfLostConnection({ transport, userAgentCore }: UserAgent): void {
  for (const { transaction } of [...userAgentCore.userAgentClients.values()]) {
    const { request } = transaction
    // An INVITE without a tag starts a new call.
    if (!CHANGES.includes(request.method) || !request.toTag) continue
    transport.onMessage?.(createSipErrorResponse(request.toString(), '503 Service Unavailable'))
  }
}
