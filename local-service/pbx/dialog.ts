// What both ends of a call or a subscription know of each other. Requests inside it leave and arrive here.
import type { ArrivedRequest, SipLine } from './sip-line'
import { getHeader, getParameter, getUri, type SipHeaders, type SipResponse } from './sip-message'

export const PBX_CONTACT: SipHeaders[number] = ['Contact', '<sip:pbx@pbx.invalid;transport=ws>']

interface DialogEnds {
  callId: string
  /** The `From` of this side's requests, with its tag. */
  local: string
  /** Their `To`, with the app's tag. */
  remote: string
  /** Where the app wants them. */
  target: string
  /** The number of this side's last request. */
  sequence: number
}

export class Dialog {
  private readonly key: string

  constructor(
    /** An app that has lost its line goes on over the next one. */
    public line: SipLine,
    readonly ends: DialogEnds,
    onRequest: (request: ArrivedRequest) => void,
  ) {
    this.key = `${ends.callId} ${getParameter(ends.local, 'tag')}`
    line.dialogs.set(this.key, request => {
      this.line = request.line
      onRequest(request)
    })
  }

  /** The dialog that an app opens with its request. */
  static answering(request: ArrivedRequest, onRequest: (request: ArrivedRequest) => void): Dialog {
    const { message, tag } = request
    const ends = {
      callId: getHeader(message, 'Call-ID'),
      local: `${getHeader(message, 'To')};tag=${tag}`,
      remote: getHeader(message, 'From'),
      target: getUri(getHeader(message, 'Contact')),
      sequence: 0,
    }
    return new Dialog(request.line, ends, onRequest)
  }

  send(method: string, headers: SipHeaders = [], body = ''): Promise<SipResponse> {
    this.ends.sequence++
    return this.line.request({
      method,
      uri: this.ends.target,
      headers: [...this.getHeaders(method), PBX_CONTACT, ...headers],
      body,
    })
  }

  /** Tells that the answer to this side's INVITE has arrived. */
  acknowledge(): void {
    this.line.acknowledge({
      method: 'ACK',
      uri: this.ends.target,
      headers: this.getHeaders('ACK'),
      body: '',
    })
  }

  /** What the app sends in it from now on belongs to nothing. */
  end(): void {
    this.line.dialogs.delete(this.key)
  }

  private getHeaders(method: string): SipHeaders {
    const { callId, local, remote, sequence } = this.ends
    return [
      ['From', local],
      ['To', remote],
      ['Call-ID', callId],
      ['CSeq', `${sequence} ${method}`],
    ]
  }
}
