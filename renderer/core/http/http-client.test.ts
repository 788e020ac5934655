/*
 * Runs the HTTP client against a local server, to check how it classifies outcomes and which
 * headers and bodies it sends. The path of a request selects the answer: a status, a web page, an
 * empty body or none at all. The server records what it receives in `received`, where the last
 * test looks up its own requests from the end. Failures that a local server can't cause are
 * produced by an aborted signal, another port or a replaced adapter.
 */
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { AxiosError } from 'axios'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { getAppVersion } from '@/core/platform/platform'
import { createHttpClient } from './http-client'

/**
 * Filled in order of arrival, after the body was read. Preflight requests are left out, so the
 * last entries are those of the latest calls.
 */
const received: { url?: string | undefined; headers: Record<string, unknown>; body: string }[] = []
let server: Server
let baseURL: string

beforeAll(async () => {
  server = createServer(async (request, response) => {
    const cors = { 'Access-Control-Allow-Origin': '*', 'Access-Control-Expose-Headers': 'Retry-After' }
    // Where cross-origin rules are enforced, a JSON content type or an `x-` header causes a
    // preflight request. Without this answer, the actual request would not be sent.
    if (request.method === 'OPTIONS') {
      const allowed = request.headers['access-control-request-headers'] ?? ''
      response.writeHead(204, {
        ...cors,
        'Access-Control-Allow-Headers': allowed,
        'Access-Control-Allow-Methods': '*',
      })
      response.end()
      return
    }
    let body = ''
    for await (const chunk of request) body += chunk
    received.push({ url: request.url, headers: request.headers, body })
    // Takes the first three digits of the path as the status: `/404` gives 404, and `/users/`
    // gives 200.
    const status = Number(request.url?.match(/\d{3}/)?.[0] ?? 200)
    // Leaves the request open without an answer, so that only the time limit of the client ends
    // it.
    if (request.url === '/slow') return
    if (request.url === '/portal') {
      response.writeHead(200, { ...cors, 'Content-Type': 'text/html; charset=utf-8' })
      response.end('<h1>Welcome to our network</h1>')
      return
    }
    if (request.url === '/empty') {
      response.writeHead(200, { ...cors, 'Content-Type': 'text/html; charset=utf-8' })
      response.end()
      return
    }
    response.writeHead(status, { ...cors, 'Retry-After': '7' })
    response.end(JSON.stringify({ status }))
  })
  // Port 0 lets the system choose a free one, so the base URL is known only after the server
  // listens.
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  baseURL = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
})
afterAll(() => {
  // `close` alone would wait for connections that are still in use, such as one left open by
  // `/slow`.
  server.closeAllConnections()
  server.close()
})

it('returns a response for every outcome instead of throwing', async () => {
  const client = createHttpClient({ baseURL })
  const aborted = new AbortController()
  aborted.abort()
  expect(await client.get('/users/')).toMatchObject({ ok: true, status: 200, data: { status: 200 } })
  expect(await client.delete('/empty')).toMatchObject({ ok: true, data: null })
  expect(await client.get('/portal')).toMatchObject({ ok: false, status: 200, data: null })
  expect(await client.get('/404')).toMatchObject({
    ok: false,
    status: 404,
    data: { status: 404 },
    problem: 'CLIENT_ERROR',
  })
  expect(await client.get('/503')).toMatchObject({
    status: 503,
    headers: { 'retry-after': '7' },
    problem: 'SERVER_ERROR',
  })
  expect(await client.get('/slow', {}, { timeout: 50 })).toMatchObject({
    status: 0,
    problem: 'TIMEOUT_ERROR',
  })
  expect(await client.get('/users/', {}, { signal: aborted.signal })).toMatchObject({
    problem: 'CANCEL_ERROR',
  })
  const unreachable = createHttpClient({ baseURL: 'http://127.0.0.1:1' })
  expect(await unreachable.get('/')).toEqual({
    ok: false,
    data: null,
    status: 0,
    headers: {},
    problem: 'NETWORK_ERROR',
  })
})

it('reports an unreachable host as a connection error', async () => {
  const client = createHttpClient({ baseURL })
  // The message differs from `Network Error`, which the client checks first. The code `ENOTFOUND`
  // therefore decides the result.
  client.requester.defaults.adapter = async config => {
    throw new AxiosError('no such host', 'ENOTFOUND', config)
  }
  expect(await client.get('/')).toMatchObject({ problem: 'CONNECTION_ERROR' })
})

it('sends JSON and form data with the name and version of the app', async () => {
  const client = createHttpClient({ baseURL })
  const form = new FormData()
  form.append('file', 'a greeting')
  await client.post('/json', { name: 'Smith & Sons' })
  // The JSON type is passed on purpose. The client must drop it, or the form would not arrive as
  // multipart data with a boundary.
  await client.post('/form', form, { headers: { 'Content-Type': 'application/json' } })
  const [json, multipart] = received.slice(-2)
  expect(json).toMatchObject({
    body: '{"name":"Smith & Sons"}',
    headers: { 'content-type': 'application/json' },
  })
  // The first request was sent before the version was known.
  expect(json?.headers).not.toHaveProperty('x-vantri-app')
  expect(multipart?.headers).toMatchObject({
    'x-vantri-app': 'web',
    'x-vantri-app-version': await getAppVersion(),
  })
  expect(multipart?.headers['content-type']).toMatch(/^multipart\/form-data; ?boundary=/)
  expect(multipart?.body).toContain('a greeting')

  const clientWithoutVersion = createHttpClient({ baseURL, sendsAppVersion: false })
  // The first request gives the version time to arrive. If the option were ignored, the second one
  // would contain the header.
  for (const _ of ['before the version is known', 'after']) await clientWithoutVersion.get('/users/')
  expect(received.at(-1)?.headers).not.toHaveProperty('x-vantri-app-version')
})
