import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { type DesktopApp, startDesktopApp } from './desktop-app'

/** The functions that the fixture's preload script exposes to its pages. */
interface Bridge {
  platform: string
  send: (name: string, ...values: unknown[]) => void
  invoke: (name: string, ...values: unknown[]) => Promise<unknown>
  on: (name: string, listener: (...values: unknown[]) => void) => () => void
  removeListener: (name: string, listener: unknown) => void
  same: (listener: unknown) => unknown
  fail: () => void
}

declare global {
  var bridge: Bridge
  var receivedValues: unknown[]
}

// On a busy machine, the browser takes long to start.
vi.setConfig({ testTimeout: 60_000, hookTimeout: 180_000 })

const entry = join(import.meta.dirname, 'fixture/main.ts')

// An API that allows requests only from its own web app.
const api = createServer((request, response) => {
  response.setHeader('Access-Control-Allow-Origin', 'https://app.example.test')
  response.setHeader('Access-Control-Allow-Headers', 'x-token')
  response.end(JSON.stringify([request.headers.origin, request.headers['x-token']]))
})

let app: DesktopApp
let main: Page
let small: Page
let apiAddress: string

beforeAll(async () => {
  await new Promise<void>(resolve => api.listen(0, '127.0.0.1', resolve))
  apiAddress = `http://127.0.0.1:${(api.address() as AddressInfo).port}`
  app = await startDesktopApp({ entry, env: { API_ADDRESS: apiAddress } })
  main = await app.page()
  small = await app.page('/small')
})

afterAll(async () => {
  await app?.kill()
  api.close()
})

test('shows pages of the private scheme in windows of the right size', async () => {
  const readPageState = () => [
    location.pathname,
    innerWidth,
    innerHeight,
    isSecureContext,
    document.hasFocus(),
  ]
  expect(await main.evaluate(readPageState)).toEqual(['/', 1280, 720, true, true])
  expect(await small.evaluate(readPageState)).toEqual(['/small', 417, 300, true, false])
  expect(await app.windows()).toMatchObject([
    { title: 'Main page', url: 'fixture://host/', visible: true, focused: true },
    { title: 'Small page', url: 'fixture://host/small', visible: false, focused: false },
  ])
  await app.moveWindow(2, { height: 1000 })
  await vi.waitFor(async () =>
    expect(await small.evaluate(() => [innerWidth, innerHeight])).toEqual([417, 800]),
  )

  // Both pages share their storage, and neither can load its own files with `fetch`.
  const stored = small.evaluate(
    () => new Promise(resolve => addEventListener('storage', ({ key }) => resolve(key))),
  )
  await main.evaluate(() => localStorage.setItem('shared', 'yes'))
  expect(await stored).toBe('shared')
  expect(await main.evaluate(() => fetch('/small').catch(String))).toBe('TypeError: Failed to fetch')
})

test('hides and shows a window, and updates the visibility of its page', async () => {
  const visibility = () => small.evaluate(() => document.visibilityState)
  expect(await app.shortcuts()).toEqual(['Shift+Alt+R'])
  await app.pressShortcut('Shift+Alt+R')
  expect(await visibility()).toBe('visible')
  await app.leaveProgram()
  await app.clickMenuItem('View', 'Hide the small window')
  await vi.waitFor(async () => expect(await visibility()).toBe('hidden'))
})

test('copies values over the bridge, and calls functions across it', async () => {
  const results = await main.evaluate(async () => {
    const listener = () => undefined
    const sent = { when: new Date(5), list: [1, undefined, new Map([['a', 1n]])] }
    const echoed = (await bridge.invoke('echo', sent)) as typeof sent
    return {
      frozen: Object.isFrozen(bridge),
      secret: 'secret' in window,
      sameFunction: bridge.same(listener) === listener,
      sameValue: echoed === sent,
      when: echoed.when.getTime(),
      map: (echoed.list[2] as Map<string, bigint>).get('a') === 1n,
      rejected: await bridge.invoke('reject').catch(String),
      unknown: await bridge.invoke('unhandled').catch(String),
      thrown: (() => {
        try {
          bridge.fail()
        } catch (error) {
          return String(error)
        }
      })(),
      uncloneable: await bridge.invoke('echo', listener).catch(String),
    }
  })
  expect(results).toEqual({
    frozen: true,
    secret: false,
    sameFunction: true,
    sameValue: false,
    when: 5,
    map: true,
    rejected: "Error: Error invoking remote method 'reject': Error: not today",
    unknown: "Error: Error invoking remote method 'unhandled': Error: No handler registered for 'unhandled'",
    thrown: 'Error: rejected',
    uncloneable: 'Error: An object could not be cloned.',
  })
})

test('a page removes a listener only with the returned function, because the bridge wraps each one', async () => {
  for (const page of [main, small]) {
    await page.evaluate(() => {
      globalThis.receivedValues = []
      const listener = (value: unknown) => receivedValues.push(['active', value])
      bridge.on('announcement', listener)
      bridge.removeListener('announcement', listener)
      bridge.on('announcement', value => receivedValues.push(['removed', value]))()
    })
  }
  await small.evaluate(() => {
    for (const number of [1, 2, 3]) bridge.send('announce', number)
  })
  for (const page of [main, small]) {
    await vi.waitFor(async () =>
      expect(await page.evaluate(() => receivedValues)).toEqual([1, 2, 3].map(number => ['active', number])),
    )
  }
})

test('lets the program decide about links, new windows, permissions and request headers', async () => {
  await main.click('#mail')
  await main.click('#away')
  await main.click('#tab')
  expect(await main.evaluate(() => window.open('https://elsewhere.example.test/opened'))).toBeNull()
  expect(app.openedExternally).toEqual([
    'mailto:someone@example.test',
    'https://elsewhere.example.test/',
    'https://elsewhere.example.test/tab',
    'https://elsewhere.example.test/opened',
  ])
  expect(await main.evaluate(() => [document.title, window.open('about:blank')?.closed])).toEqual([
    'Main page',
    false,
  ])
  expect(await app.windows()).toHaveLength(3)
  const opened = await app.page('about:blank')
  expect(await opened.evaluate(() => typeof bridge)).toBe('undefined')

  const results = await main.evaluate(async address => {
    const response = await fetch(address, { headers: { 'x-token': 'abc' } })
    const sound = await navigator.mediaDevices.getUserMedia({ audio: true })
    for (const track of sound.getTracks()) track.stop()
    const position = new Promise(resolve =>
      navigator.geolocation.getCurrentPosition(resolve, ({ code }) => resolve(code)),
    )
    return [await response.json(), sound.getTracks().length, await position]
  }, apiAddress)
  expect(results).toEqual([['https://app.example.test', 'abc'], 1, 1])
})

test('blocks the program while a synchronous message box is open', async () => {
  await main.evaluate(() => {
    globalThis.receivedValues = []
    bridge.on('button-clicked', button => receivedValues.push(button))
    bridge.send('show-message-boxes')
  })
  const box = await app.nextBox()
  expect(box).toMatchObject({ message: 'Sure?', buttons: ['Cancel', 'Go on'] })
  const echoed = main.evaluate(() => bridge.invoke('echo', 1).then(() => receivedValues))
  box.clickButton('Go on')
  expect(await echoed).toEqual([1])
  // The second message box is asynchronous, so the program still responds while it is open.
  const second = await app.nextBox()
  expect(await main.evaluate(() => bridge.invoke('echo', 1))).toBe(1)
  second.clickButton('Cancel')
  await vi.waitFor(async () => expect(await main.evaluate(() => receivedValues)).toEqual([1, 0]))
})

test('opens context menus, and sends requests of the program', async () => {
  await main.click('#mail', { button: 'right' })
  await vi.waitFor(() => app.clickContextMenuItem('Copy Mail'))
  expect(await app.readClipboard()).toBe('mailto:someone@example.test')
  expect(await main.evaluate(() => bridge.invoke('request-api'))).toEqual([
    '200 [null,"request"]',
    '[null,"fetch"]',
    'Error: net::ERR_NAME_NOT_RESOLVED',
  ])
})

test('passes a second launch to the first instance, restarts, and quits without waiting for handlers', async () => {
  await main.evaluate(() => {
    globalThis.receivedValues = []
    bridge.on('launched', link => receivedValues.push(link))
  })
  expect(await app.launchAgain('tel:+15551234567')).toEqual({ code: 0, output: 'second instance\n' })
  await vi.waitFor(async () =>
    expect(await main.evaluate(() => receivedValues)).toEqual(['tel:+15551234567']),
  )
  expect(await app.fire('open-url', 'tel:1')).toBe(false)

  await main.evaluate(() => bridge.send('restart'))
  // Until the program has restarted, the old window may still exist.
  await vi.waitFor(() => expect(app.output).toContain('restarted'), { timeout: 30_000 })
  main = await app.page()
  expect(await main.evaluate(() => localStorage.getItem('shared'))).toBe('yes')

  await app.quit()
  expect(await app.ended).toBe(0)
  const events = app.output.match(/^(link|restarted|before-|will-|quit|after).*$/gm)
  expect(events).toEqual(['link tel:1', 'quit', 'restarted', 'before-quit', 'will-quit', 'quit'])
})
