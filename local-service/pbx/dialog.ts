// A SIP dialog: the state that both sides of a call or subscription share. Requests within the dialog are sent and
// received here.
import type { ReceivedSipRequest, SipConnection } from './sip-connection'
import { getHeader, getParameter, getUri, type SipHeaderList, type SipResponse } from './sip-message'

export const PBX_CONTACT_HEADER: SipHeaderList[number] = ['Contact', '<sip:pbx@pbx.invalid;transport=ws>']
export const SDP_HEADER: SipHeaderList[number] = ['Content-Type', 'application/sdp']

interface DialogState {
  callId: string
  /** The `From` header of the PBX's requests, with its tag. */
  local: string
  /** The `To` header of the PBX's requests, with the app's tag. */
  remote: string
  /** The address to which the app wants requests to be sent. */
  target: string
  /** The sequence number of the PBX's last request. */
  sequence: number
}

export class Dialog {
  private readonly key: string

  constructor(
    /** The connection of the app. It changes if the app reconnects. */
    public connection: SipConnection,
    readonly state: DialogState,
    onRequest: (request: ReceivedSipRequest) => void,
  ) {
    this.key = `${state.callId} ${getParameter(state.local, 'tag')}`
    let lastSequence = 0
    connection.dialogs.set(this.key, request => {
      const sequence = Number.parseInt(getHeader(request.message, 'CSeq'), 10)
      // After a stall, a request over the former connection may arrive later than those over the next one.
      if (sequence < lastSequence) return request.respond(500)
      lastSequence = sequence
      this.connection = request.connection
      onRequest(request)
    })
  }

  /** Creates the dialog that an app has started with this request. */
  static createFromRequest(
    request: ReceivedSipRequest,
    onRequest: (request: ReceivedSipRequest) => void,
  ): Dialog {
    const { message, tag } = request
    const state = {
      callId: getHeader(message, 'Call-ID'),
      local: `${getHeader(message, 'To')};tag=${tag}`,
      remote: getHeader(message, 'From'),
      target: getUri(getHeader(message, 'Contact')),
      sequence: 0,
    }
    return new Dialog(request.connection, state, onRequest)
  }

  send(method: string, headers: SipHeaderList = [], body = ''): Promise<SipResponse> {
    this.state.sequence++
    return this.connection.request({
      method,
      uri: this.state.target,
      headers: [...this.getHeaders(method), PBX_CONTACT_HEADER, ...headers],
      body,
    })
  }

  /** Acknowledges the app's response to an INVITE. The body answers an offer in the response. */
  acknowledge(response: SipResponse, body = ''): void {
    const sequence = Number.parseInt(getHeader(response, 'CSeq'), 10)
    this.connection.acknowledge({
      method: 'ACK',
      uri: this.state.target,
      headers: [...this.getHeaders('ACK', sequence), ...(body ? [SDP_HEADER] : [])],
      body,
    })
  }

  /** Ends the dialog. Later requests of the app in this dialog are rejected. */
  end(): void {
    this.connection.dialogs.delete(this.key)
  }

  private getHeaders(method: string, sequence = this.state.sequence): SipHeaderList {
    const { callId, local, remote } = this.state
    return [
      ['From', local],
      ['To', remote],
      ['Call-ID', callId],
      ['CSeq', `${sequence} ${method}`],
    ]
  }
}
