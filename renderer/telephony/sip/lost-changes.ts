// A change of a call, such as a hold, whose answer was lost with a connection bars every other one until the SIP
// library gives it up after half a minute. Until then nobody could be held, and a call whose network has changed
// would stay silent.
import type { UserAgent } from 'sip.js'
import { writeRefusal } from './unreadable-invites'

/** Over a new connection: what was asked over the last one counts as refused. */
export function giveUpLostChanges({ transport, userAgentCore }: UserAgent): void {
  for (const { transaction } of [...userAgentCore.userAgentClients.values()]) {
    const { request } = transaction
    // One without a tag begins a call.
    if (request.method !== 'INVITE' || !request.toTag) continue
    transport.onMessage?.(writeRefusal(request.toString(), '503 Service Unavailable'))
  }
}
