// Replaces Electron's `webRequest`, with which the program changes the headers of its pages. Chromium loads the
// response from the loopback server, which sends the request with the changed headers to the real server and forwards
// the response.
import { randomUUID } from 'node:crypto'
import { type IncomingMessage, request as requestPlain, type ServerResponse } from 'node:http'
import { request as requestSecure } from 'node:https'
import { pipeline } from 'node:stream/promises'
import type { BeforeSendResponse, HeadersReceivedResponse, WebRequestFilter } from 'electron'
import type { InterceptedRequest } from './chromium/page'
import { toBrowserUrl, toPrivateSchemeUrl } from './private-scheme'

type Listener<Result> = (details: object, callback: (result: Result) => void) => void

/** A listener and its filter. As in Electron, a new listener replaces the former one. */
interface Rule<Result> {
  filter: WebRequestFilter
  listener: Listener<Result>
}

interface ReroutedRequest extends InterceptedRequest {
  webContentsId: number
}

const EVERYTHING: WebRequestFilter = { urls: ['<all_urls>'] }

export class WebRequest {
  #beforeSend: Rule<BeforeSendResponse> | undefined
  #received: Rule<HeadersReceivedResponse> | undefined
  readonly #onChange: () => void

  constructor(onChange: () => void) {
    this.#onChange = onChange
  }

  onBeforeSendHeaders(...rule: RuleArguments<BeforeSendResponse>): void {
    this.#beforeSend = readRule(rule)
    this.#onChange()
  }

  onHeadersReceived(...rule: RuleArguments<HeadersReceivedResponse>): void {
    this.#received = readRule(rule)
    this.#onChange()
  }

  /** The patterns of all rules in the format of Chromium. They may match more addresses than the rules do. */
  get patterns(): string[] {
    return [this.#beforeSend, this.#received]
      .flatMap(rule => rule?.filter.urls ?? [])
      .map(pattern => pattern.replace('<all_urls>', '*').replace('://*.', '://*'))
  }

  appliesTo(url: string): boolean {
    const rules = [this.#beforeSend, this.#received]
    return toPrivateSchemeUrl(url) === url && rules.some(rule => rule && matches(rule.filter, url))
  }

  /** Returns the address from which Chromium loads the response. */
  reroute(request: ReroutedRequest, port: number): string {
    const token = randomUUID()
    rerouted.set(token, { request, rules: this })
    return `http://127.0.0.1:${port}/${token}`
  }

  async forward(
    request: ReroutedRequest,
    incoming: IncomingMessage,
    outgoing: ServerResponse,
  ): Promise<void> {
    const { url, method, webContentsId } = request
    const details = {
      id: rerouted.size,
      url,
      method,
      webContentsId,
      resourceType: 'xhr',
      timestamp: Date.now(),
    }
    const sent = readHeaders(incoming, toPrivateSchemeUrl)
    delete sent.Host
    const requestHeaders = Object.fromEntries(
      Object.entries(sent).map(([name, values]) => [name, values.join(', ')]),
    )
    const changed = await callListener(this.#beforeSend, { ...details, requestHeaders })
    if (changed.cancel) throw new Error(`The program canceled ${url}`)

    const send = url.startsWith('https:') ? requestSecure : requestPlain
    const upstream = send(url, { method, headers: changed.requestHeaders ?? requestHeaders })
    const responsePromise = new Promise<IncomingMessage>((resolve, reject) =>
      upstream.on('response', resolve).on('error', reject),
    )
    const [response] = await Promise.all([responsePromise, pipeline(incoming, upstream)])

    const { statusCode = 0, statusMessage = '' } = response
    const statusLine = `HTTP/${response.httpVersion} ${statusCode} ${statusMessage}`
    const responseHeaders = readHeaders(response, text => text)
    const received = await callListener(this.#received, {
      ...details,
      statusCode,
      statusLine,
      responseHeaders,
    })
    if (received.cancel) throw new Error(`The program canceled ${url}`)
    for (const [name, value] of Object.entries(received.responseHeaders ?? responseHeaders)) {
      outgoing.setHeader(name, [value].flat().map(toBrowserUrl))
    }
    outgoing.writeHead(statusCode, statusMessage)
    await pipeline(response, outgoing)
  }
}

const rerouted = new Map<string, { request: ReroutedRequest; rules: WebRequest }>()

/** Sends a rerouted request with the changed headers to the real server, and forwards the response to Chromium. */
export async function forwardInterceptedRequest(
  incoming: IncomingMessage,
  outgoing: ServerResponse,
): Promise<void> {
  const token = incoming.url?.slice(1) ?? ''
  const found = rerouted.get(token)
  rerouted.delete(token)
  if (!found) throw new Error('Unknown request')
  await found.rules.forward(found.request, incoming, outgoing)
}

type RuleArguments<Result> = [WebRequestFilter, Listener<Result> | null] | [Listener<Result> | null]

function readRule<Result>(args: RuleArguments<Result>): Rule<Result> | undefined {
  const [filter, listener] = args.length === 2 ? args : [EVERYTHING, args[0]]
  return listener ? { filter, listener } : undefined
}

function callListener<Result extends object>(
  rule: Rule<Result> | undefined,
  details: { url: string; [fact: string]: unknown },
): Promise<Partial<Result>> {
  if (!rule || !matches(rule.filter, details.url)) return Promise.resolve({})
  return new Promise(resolve => rule.listener(details, resolve))
}

function matches({ urls }: WebRequestFilter, url: string): boolean {
  return urls.some(pattern => {
    if (pattern === '<all_urls>') return true
    const text = pattern
      .replace(/[.+?^${}()|[\]\\]/g, '\\$&')
      .replace('://*\\.', '://(*\\.)?')
      .replaceAll('*', '.*')
    return new RegExp(`^${text}$`).test(url)
  })
}

function readHeaders(
  { rawHeaders }: IncomingMessage,
  read: (value: string) => string,
): Record<string, string[]> {
  const headers: Record<string, string[]> = {}
  for (let index = 0; index < rawHeaders.length; index += 2) {
    const [name = '', value = ''] = rawHeaders.slice(index, index + 2)
    headers[name] = [...(headers[name] ?? []), read(value)]
  }
  return headers
}
