/*
 * Checks how a service address leads to the origin of its web app, and how that response header is
 * rewritten.
 */
import { expect, it } from 'vitest'
import { getWebAppOrigin, withAllowOriginHeader } from './api-origin'

const deployment = {
  gateways: [{ host: 'customers.vantri.example', webAppOrigin: 'https://app.uk.vantri.example' }],
  webAppOrigin: 'https://app.vantri.example',
}

// The first row loses its port, because the origin is built from the host name alone. The gateway
// has no `api` prefix to replace, so its origin comes from the list.
it.each([
  ['https://api.uk.vantri.example:8443/app/v1/', 'https://app.uk.vantri.example'],
  ['https://api-staging.vantri.example/', 'https://app-staging.vantri.example'],
  ['https://customers.vantri.example/hotels', 'https://app.uk.vantri.example'],
  ['no address', 'https://app.vantri.example'],
])('finds the web app of %s: %s', (address, origin) => {
  expect(getWebAppOrigin(address, deployment)).toBe(origin)
})

// Header names match in any case, so both spellings give way to one entry.
it('replaces the allowed origin of a response', () => {
  const headers = {
    'access-control-allow-origin': ['*'],
    'ACCESS-CONTROL-ALLOW-ORIGIN': ['x'],
    date: ['today'],
  }
  expect(withAllowOriginHeader(headers, 'vururarevod://bundle')).toEqual({
    date: ['today'],
    'Access-Control-Allow-Origin': ['vururarevod://bundle'],
  })
})
