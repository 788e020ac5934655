// If the connection to the PBX is lost, the BYE of a call gets lost with it. The remote party would stay in a silent call,
// and a voicemail box would record all of it. So the next connection sends the BYE again.
import type { Core, Session, UserAgent } from 'sip.js'

/** The BYE requests without a response, by Call-ID. */
const unansweredByes = new Map<string, { line: string; message: Core.OutgoingRequestMessage }>()

// After a failure, the library creates a response itself. That one has no Call-ID, so the BYE remains stored.
const handleResponse = ({ message }: Core.IncomingResponse) => void unansweredByes.delete(message.callId)
const requestDelegate = { onAccept: handleResponse, onRedirect: handleResponse, onReject: handleResponse }

export async function sendBye(session: Session): Promise<void> {
  const { message } = await session.bye({ requestDelegate })
  unansweredByes.set(message.callId, { line: getLine(session.userAgent), message })
}

/** Sends the BYE requests of this line again that got no response over a former connection. */
export function repeatUnansweredByes(userAgent: UserAgent): void {
  for (const { line, message } of unansweredByes.values()) {
    if (line === getLine(userAgent)) userAgent.userAgentCore.request(message, requestDelegate)
  }
}

function getLine({ configuration }: UserAgent): string {
  return configuration.uri.toString()
}
