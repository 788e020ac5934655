import { createServer, type RequestListener } from 'node:http'
import { text } from 'node:stream/consumers'
import { test as base, expect } from './desktop-fixtures'

/** Adds the function `listen`, which starts a server with a request listener and returns its host and port. */
const test = base.extend<{ listen: (listener: RequestListener) => Promise<string> }>({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the required fixtures from this pattern.
  listen: async ({}, use) => {
    const server = createServer()
    await use(async listener => {
      server.on('request', listener)
      await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
      const address = server.address()
      return `127.0.0.1:${typeof address === 'object' ? address?.port : ''}`
    })
    server.close()
  },
})

test('the app sends requests with the origin of the web app, and shows startup messages of the service', async ({
  install,
  listen,
}) => {
  const buttons = [
    { text: 'Later', isCancel: true },
    { text: 'Read', url: 'https://help.example/' },
  ]
  const feed = [{ versions: ['1.1.4'], type: 'party', title: 'News', message: 'Read this', buttons }]
  const host = await listen((request, response) => {
    response.setHeader('Access-Control-Allow-Origin', 'https://app.example')
    // A proxy may add a second Date header.
    response.setHeader('Date', [new Date().toUTCString(), new Date(0).toUTCString()])
    response.end(request.url === '/feed' ? JSON.stringify(feed) : request.headers.origin)
  })
  const url = `http://${host}/`
  const gateway = host.replace('127.0.0.1', 'localhost')
  const deployment = {
    apiHosts: [host],
    gateways: [{ host: gateway, webAppOrigin: 'https://app.example' }],
    startupMessages: `${url}feed`,
    serverTime: url,
  }
  const app = await install({ manifest: { deployment } })
  const message = await app.nextBox()
  expect(message).toMatchObject({ type: 'info', title: 'News', buttons: ['Later', 'Read'] })
  message.clickButton('Read')
  await expect.poll(() => app.openedExternally).toEqual(['https://help.example/'])

  const page = await app.page()
  const fetchText = async (target: string) => (await fetch(target)).text()
  expect(await page.evaluate(fetchText, url)).toBe('http://127.0.0.1')
  expect(await page.evaluate(fetchText, `http://${gateway}/`)).toBe('https://app.example')
  const time = await page.evaluate(() => window.vantri?.invoke('get-server-time'))
  expect(Math.abs(Number(time) - Date.now())).toBeLessThan(30_000)
})

test('a page that stops responding is reported once', async ({ install, listen }) => {
  const reports: string[] = []
  const host = await listen(async (request, response) => {
    reports.push(await text(request))
    response.end('{}')
  })
  const crashReports = { production: `http://${'0'.repeat(32)}@${host}/1`, development: '' }
  const app = await install({ manifest: { buildEnv: 'beta', deployment: { crashReports } } })
  await app.page()
  for (const event of ['unresponsive', 'unresponsive', 'responsive']) await app.fireOnWindow(1, event)
  await expect.poll(() => reports).toHaveLength(1)
  expect(reports[0]).toContain('"message":"Renderer unresponsive"')
  expect(reports[0]).toContain('"release":"desktop-app@1.1.4+prod"')
  expect(reports[0]).toContain('"channel":"beta"')
})
