// Parses and writes SIP messages. Headers keep their order, and their names are case-insensitive.

export type SipHeaderList = [name: string, value: string][]

export interface SipRequest {
  method: string
  uri: string
  headers: SipHeaderList
  body: string
}

export interface SipResponse {
  status: number
  reason: string
  headers: SipHeaderList
  body: string
}

const REASONS: Record<number, string> = {
  100: 'Trying',
  180: 'Ringing',
  183: 'Session Progress',
  200: 'OK',
  202: 'Accepted',
  401: 'Unauthorized',
  403: 'Forbidden',
  404: 'Not Found',
  407: 'Proxy Authentication Required',
  480: 'Temporarily Unavailable',
  481: 'Call/Transaction Does Not Exist',
  486: 'Busy Here',
  487: 'Request Terminated',
  488: 'Not Acceptable Here',
  491: 'Request Pending',
  501: 'Not Implemented',
  503: 'Service Unavailable',
  603: 'Decline',
}

export function getReasonPhrase(status: number): string {
  return REASONS[status] ?? 'Refused'
}

/** Returns `undefined` if the text isn't a SIP message. */
export function parseSip(text: string): SipRequest | SipResponse | undefined {
  const [head = '', ...rest] = text.split('\r\n\r\n')
  const [start = '', ...lines] = head.split('\r\n')
  const headers = lines.map((line): SipHeaderList[number] => {
    const colon = line.indexOf(':')
    return [line.slice(0, colon).trim(), line.slice(colon + 1).trim()]
  })
  const body = rest.join('\r\n\r\n')
  const response = /^SIP\/2\.0 (\d{3}) (.*)$/.exec(start)
  if (response) return { status: Number(response[1]), reason: response[2] ?? '', headers, body }
  const request = /^([A-Z]+) (\S+) SIP\/2\.0$/.exec(start)
  return request ? { method: request[1] ?? '', uri: request[2] ?? '', headers, body } : undefined
}

export function writeSip(message: SipRequest | SipResponse): string {
  const start =
    'method' in message
      ? `${message.method} ${message.uri} SIP/2.0`
      : `SIP/2.0 ${message.status} ${message.reason}`
  const lines = message.headers.map(([name, value]) => `${name}: ${value}`)
  const length = `Content-Length: ${Buffer.byteLength(message.body)}`
  return [start, ...lines, length, '', message.body].join('\r\n')
}

/** Returns the first header with this name, or an empty string. */
export function getHeader({ headers }: { headers: SipHeaderList }, name: string): string {
  return headers.find(([other]) => other.toLowerCase() === name.toLowerCase())?.[1] ?? ''
}

/** Returns a parameter without its quotes: `getParameter('<sip:1001@…>;tag=ab', 'tag')` is `ab`. */
export function getParameter(value: string, name: string): string {
  const match = new RegExp(`[;,\\s]${name}=(?:"([^"]*)"|([^;,\\s>]+))`, 'i').exec(value)
  return match?.[1] ?? match?.[2] ?? ''
}

/** Returns the address in a header such as `"Anna" <sip:1001@…>;tag=ab`, or the value without its parameters. */
export function getUri(value: string): string {
  return /<([^>]+)>/.exec(value)?.[1] ?? value.replace(/;.*/, '').trim()
}

export function getUser(uri: string): string {
  return decodeURIComponent(/^sips?:([^@;?]+)@/.exec(uri)?.[1] ?? '')
}

export function writeAddress(name: string, uri: string): string {
  return `"${name.replace(/["\\]/g, '\\$&')}" <${uri}>`
}
