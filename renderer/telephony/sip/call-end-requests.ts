// If the connection to the PBX is lost, the request that ends or cancels a call gets lost with it. The remote party would
// stay in a silent call, a voicemail box would record all of it, and a canceled call would ring on. So the next connection
// sends the request again.
import { Core, type Inviter, type Session, type UserAgent } from 'sip.js'

/** The BYE and CANCEL requests without a response, by Call-ID. */
const unansweredRequests = new Map<string, { line: string; message: Core.OutgoingRequestMessage }>()

// After a failure, the library creates a response itself. That one has no Call-ID, so the request remains stored.
const handleResponse = ({ message }: Core.IncomingResponse) => void unansweredRequests.delete(message.callId)
const requestDelegate = { onAccept: handleResponse, onRedirect: handleResponse, onReject: handleResponse }

export async function sendBye(session: Session): Promise<void> {
  const { message } = await session.bye({ requestDelegate })
  rememberRequest(session, message)
}

/** Cancels an outgoing call. The request is stored immediately, because the next connection may already be open. */
export function sendCancel(session: Inviter): Promise<void> {
  const result = session.cancel()
  for (const client of session.userAgent.userAgentCore.userAgentClients.values()) {
    const { message } = client
    if (message.callId !== session.request.callId) continue
    if (message.method === 'INVITE') cancelRepeatedInvite(client)
    if (message.method !== 'CANCEL') continue
    client.delegate = requestDelegate
    rememberRequest(session, message)
  }
  return result
}

/**
 * Cancels the INVITE that the library sends if the PBX asks for the password after the user has hung up. The library
 * only cancels the first one, so the remote party's phone would ring.
 */
function cancelRepeatedInvite(client: Core.UserAgentClient): void {
  const { transaction } = client
  transaction.addStateChangeListener(() => {
    if (transaction.state !== Core.TransactionState.Completed) return
    // The library replaces the transaction right after this event.
    queueMicrotask(() => client.transaction !== transaction && client.cancel())
  })
}

/** Sends the BYE and CANCEL requests of this line again that got no response over a former connection. */
export function repeatUnansweredEndRequests(userAgent: UserAgent): void {
  for (const { line, message } of unansweredRequests.values()) {
    if (line === getLine(userAgent)) userAgent.userAgentCore.request(message, requestDelegate)
  }
}

function rememberRequest({ userAgent }: Session, message: Core.OutgoingRequestMessage): void {
  unansweredRequests.set(message.callId, { line: getLine(userAgent), message })
}

function getLine({ configuration }: UserAgent): string {
  return configuration.uri.toString()
}
