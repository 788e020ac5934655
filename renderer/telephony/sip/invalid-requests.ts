// The SIP library ignores requests that it can't parse. The PBX would wait for the response to an INVITE instead of
// ringing elsewhere, so this code rejects such an INVITE. It makes callers readable whose address is a `tel:` URI, as some
// carriers send it.
import { Core, type UserAgent } from 'sip.js'

const COPIED_HEADERS = /^(?:via|v|from|f|to|t|call-id|i|cseq)\s*:/i
const IS_TO = /^(?:to|t)\s*:/i
/** Matches a `From` header with a `tel:` URI and its parameters. The groups are the text before the URI, and the number. */
const TEL_CALLER = /^((?:from|f)[ \t]*:(?:[^\r\n]*<|[ \t]*))tel:([^;>\s]+)(?:;[^>\r\n]*(?=>))?/im

export function handleInvalidRequests(userAgent: UserAgent): void {
  const { transport, configuration } = userAgent
  const handleMessage = transport.onMessage
  const logger = userAgent.getLogger('sip.Parser')
  transport.onMessage = received => {
    const text = received.replace(TEL_CALLER, `$1sip:$2@${configuration.uri.host}`)
    const status = getRejectionStatus(text, logger)
    if (status)
      transport.send(createSipErrorResponse(text, status)).catch(error => logger.warn(String(error)))
    else handleMessage?.(text)
  }
}

/** Returns the status with which to reject an INVITE that the library would ignore or fail on. */
function getRejectionStatus(text: string, logger: Core.Logger): string | undefined {
  if (!text.startsWith('INVITE ')) return undefined
  if (!/^INVITE sips?:/i.test(text)) return '416 Unsupported URI Scheme'
  return Core.Parser.parseMessage(text, logger) ? undefined : '400 Bad Request'
}

/** Returns the error response to a request. */
export function createSipErrorResponse(request: string, status: string): string {
  const [head = ''] = request.split('\r\n\r\n')
  const headers = head.replaceAll(/\r\n[ \t]+/g, ' ').split('\r\n')
  const copied = headers
    .filter(header => COPIED_HEADERS.test(header))
    .map(header =>
      IS_TO.test(header) && !/;\s*tag=/i.test(header) ? `${header};tag=${crypto.randomUUID()}` : header,
    )
  return [`SIP/2.0 ${status}`, ...copied, 'Content-Length: 0', '', ''].join('\r\n')
}
