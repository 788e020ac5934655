// Starts Chromium when it is first needed, together with the loopback server for its requests.
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { app } from './app'
import { Browser } from './chromium/browser'
import { handlePrivateSchemeRequest } from './private-scheme'
import { settings } from './program'
import { forwardInterceptedRequest } from './web-request'

interface Running {
  browser: Browser
  loopbackPort: number
}

let running: Promise<Running> | undefined

/** Starts the browser and the loopback server at the first call. */
export function getBrowserAndLoopbackPort(): Promise<Running> {
  running ??= start()
  return running
}

async function start(): Promise<Running> {
  const loopbackPort = await startLoopbackServer()
  const rules = ['localhost', 'private'].map(suffix => `MAP *.${suffix}:80 127.0.0.1:${loopbackPort}`)
  const { 'host-resolver-rules': ownRules, ...switches } = app.commandLine.all
  const browser = await Browser.start({
    executable: settings.chromium,
    profile: join(app.getPath('sessionData'), 'Chromium'),
    headless: settings.headless,
    debugging: settings.debugging,
    switches: {
      ...(settings.language && { 'accept-lang': settings.language }),
      ...switches,
      'host-resolver-rules': [ownRules, ...rules].filter(Boolean).join(),
    },
  })
  const downloadPath = app.getPath('downloads')
  browser.session.dispatch('Browser.setDownloadBehavior', { behavior: 'allow', downloadPath })
  browser.ended.then(() => {
    running = undefined
    // Without a screen, Chromium ends only if it fails. On a screen, it ends with its last window, which the program
    // may open again.
    if (settings.headless) app.exit(1)
  })
  return { browser, loopbackPort }
}

async function startLoopbackServer(): Promise<number> {
  const server = createServer((incoming, outgoing) => {
    const serveRequest = /\.(localhost|private)$/.test(incoming.headers.host ?? '')
      ? handlePrivateSchemeRequest
      : forwardInterceptedRequest
    serveRequest(incoming, outgoing).catch((error: Error) => {
      console.error(`${incoming.url}: ${error.message}`)
      outgoing.destroy()
    })
  })
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  return (server.address() as AddressInfo).port
}
