import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import type { PhoneCall } from '../bridge/calls'
import { type DesktopApp, startDesktopApp } from '../desktop-stand-in/desktop-app'
import releases from '../local-service/records/releases'
import { getBuildFolder } from '../stage/builds'
import { REFUSED_PERMISSION_FILE, WINDOWS_MACHINE } from '../stage/installed-app'
import { expect, listCalls, runAndWaitForRestart, test } from './desktop-fixtures'

/** Runs in the page, and records the messages of the shell about updates. */
function recordMessages(): void {
  const receivedMessages: unknown[][] = []
  Object.assign(globalThis, { receivedMessages })
  const messageNames = [
    'update:checking',
    'update:available',
    'update:downloaded',
    'update:not-available',
    'update:error',
    'update:blocked',
    'update:requirement',
    'update:permission-required',
  ] as const
  for (const name of messageNames)
    window.vantri?.receive(name, (...values) => receivedMessages.push([name, ...values]))
}

const PAGE = `<!doctype html><title>Updates</title><body><script>(${recordMessages})()</script>`

/** Checks for updates, and returns the message that ends the check. */
async function check(page: Page): Promise<unknown[]> {
  await page.evaluate(() => {
    Object(globalThis).receivedMessages.length = 0
    window.vantri?.updates.check()
  })
  const end = await page.waitForFunction(() =>
    Object(globalThis).receivedMessages.find(([name]: string[]) =>
      /:(downloaded|not-available|error|blocked|permission-required)$/.test(name ?? ''),
    ),
  )
  return end.jsonValue()
}

const readLastMessage = (page: Page) => page.evaluate(() => Object(globalThis).receivedMessages.at(-1)?.[0])
const restart = (page: Page) => page.evaluate(() => window.vantri?.updates.quitAndInstall())
const readStatus = (page: Page) => page.evaluate(() => window.vantri?.channels.getUpdaterStatus())

/** Switches the release channel. A successful switch closes the page before it receives the response. */
const switchChannel = (page: Page, name: string) =>
  page.evaluate(channel => window.vantri?.channels.switchChannelWithUpdate(channel), name).catch(() => null)

const listCall = (page: Page, status: PhoneCall['status']) =>
  listCalls(page, { callUuid: 'a', status, direction: 'outbound', callSource: 'softphone' })

/** Returns the recorded runs of the installers, oldest first. */
function readInstallers({ resources }: DesktopApp): object[] {
  const file = join(resources, 'installers')
  if (!existsSync(file)) return []
  const lines = readFileSync(file, 'utf8').trim().split('\n')
  return lines.map(line => JSON.parse(line))
}

const readData = (home: string, name: string) => {
  const file = join(home, 'Vantri Vavov', name)
  return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined
}

test.skip(process.platform === 'win32', 'The simulated installer is started by a shell script.')

test('the app downloads a release, and asks before a restart ends a call', async ({
  install,
  service,
  home,
}) => {
  const { bucket } = service.get(releases)
  const app = await install({ page: PAGE, machine: WINDOWS_MACHINE })
  const page = await app.page()
  expect(await check(page)).toEqual(['update:not-available'])
  bucket.release('1.2.0', { notes: '# Faster' })
  expect(await check(page)).toMatchObject(['update:downloaded', { version: '1.2.0' }])
  expect(await check(page)).toMatchObject(['update:downloaded', { version: '1.2.0' }])
  expect(await app.notifications()).toMatchObject([{ body: expect.stringContaining('when you next start') }])
  expect(await page.evaluate(() => window.vantri?.invoke('changelog:fetch-history'))).toMatchObject({
    releases: [{ version: '1.2.0', body: '# Faster' }, { version: '1.1.4' }],
  })

  await listCall(page, 'CONNECTED')
  await restart(page)
  const question = await app.nextBox()
  expect(question.title).toBe('Active Call in Progress')
  question.clickButton('Cancel')
  expect(await readStatus(page)).toMatchObject({ currentVersion: '1.1.4' })
  expect([readInstallers(app), readData(home, 'pending-update.json')]).toEqual([[], undefined])

  await listCall(page, 'ENDED')
  const next = await runAndWaitForRestart(app, () => restart(page))
  expect(readInstallers(app)).toMatchObject([
    { version: '1.2.0', options: ['--updated', '/S', '--force-run'] },
  ])
  expect(await readStatus(next)).toMatchObject({ currentVersion: '1.2.0' })
  const readOutcome = () => next.evaluate(() => window.vantri?.updates.getLastOutcome())
  expect(await readOutcome()).toMatchObject({ status: 'applied', installerResult: 'installed' })
  expect([await readOutcome(), readData(home, 'pending-update.json')]).toEqual([null, undefined])
})

test('on Windows, the next start installs a downloaded release, unless a link has started the app', async ({
  install,
  startAgain,
  service,
  home,
}) => {
  service.get(releases).bucket.release('1.2.0')
  const app = await install({ page: PAGE, machine: WINDOWS_MACHINE })
  expect(await check(await app.page())).toMatchObject(['update:downloaded', {}])
  await app.quit()
  expect(await app.ended).toBe(0)
  expect([readInstallers(app), readData(home, 'pending-update.json')]).toEqual([[], undefined])

  const startedByLink = await startAgain(app, 'tel:+15551234567')
  await expect.poll(async () => readLastMessage(await startedByLink.page())).toBe('update:downloaded')
  await startedByLink.quit()
  expect(await startedByLink.ended).toBe(0)
  expect(readInstallers(app)).toEqual([])

  const next = startedByLink.startAgain()
  const { pid } = next
  await expect.poll(() => next.pid, { timeout: 60_000 }).not.toBe(pid)
  await expect(() => next.page()).toPass({ timeout: 90_000 })
  expect(readInstallers(app)).toMatchObject([{ version: '1.2.0' }])
  const page = await next.page()
  expect(await page.evaluate(() => window.vantri?.updates.getLastOutcome())).toMatchObject({
    status: 'applied',
    quitReason: 'quit',
  })
  await next.kill()
})

test('on Windows, the app goes on if the user refuses the permission for an installer', async ({
  install,
  startAgain,
  service,
  home,
}) => {
  const { bucket } = service.get(releases)
  bucket.release('1.2.0')
  bucket.release('1.3.0', { channel: 'beta' })
  const app = await install({ page: PAGE, machine: WINDOWS_MACHINE })
  const permissionFile = join(app.resources, REFUSED_PERMISSION_FILE)
  const countRefusals = () => readFileSync(permissionFile, 'utf8').split('\n').length - 1
  writeFileSync(permissionFile, '')
  const page = await app.page()
  expect(await switchChannel(page, 'beta')).toEqual({ success: false, error: 'The app was not restarted' })
  expect(await check(page)).toMatchObject(['update:downloaded', { version: '1.2.0' }])
  await restart(page)
  await expect.poll(countRefusals).toBe(2)
  expect(await readStatus(page)).toMatchObject({ currentVersion: '1.1.4', settingsChannel: 'prod' })
  await app.quit()
  expect(await app.ended).toBe(0)

  // The next start asks for the permission again, but the one after that doesn't.
  const second = await startAgain(app)
  await expect.poll(countRefusals).toBe(3)
  // A page that has loaded slowly may have missed the first message.
  const secondPage = await second.page()
  const countOffers = () =>
    secondPage.evaluate(
      () => receivedMessages.filter(message => String(message).startsWith('update:downloaded')).length,
    )
  await expect.poll(countOffers).toBe(2)
  await second.quit()
  expect(await second.ended).toBe(0)
  expect([readInstallers(app), readData(home, 'pending-update.json')]).toEqual([[], undefined])
  rmSync(permissionFile)
  const third = await startAgain(second)
  const thirdPage = await third.page()
  expect(await check(thirdPage)).toMatchObject(['update:downloaded', { version: '1.2.0' }])
  expect(await thirdPage.evaluate(() => window.vantri?.updates.getLastOutcome())).toBeNull()
  const updated = await runAndWaitForRestart(third, async () => {
    await restart(thirdPage)
    // The user also clicks the icon of the app.
    await third.fire('second-instance', ['vantri'], '/').catch(() => undefined)
  })
  expect(await readStatus(updated)).toMatchObject({ currentVersion: '1.2.0' })
  expect(readInstallers(app)).toHaveLength(1)
})

test('the app still runs after an interrupted installation, and repeats it only on request', async ({
  install,
  startAgain,
  service,
}) => {
  service.get(releases).bucket.release('1.2.0', { installerStops: true })
  const app = await install({ page: PAGE, machine: WINDOWS_MACHINE })
  const page = await app.page()
  expect(await check(page)).toMatchObject(['update:downloaded', {}])
  await restart(page)
  const next = await startAgain(app)
  const nextPage = await next.page()
  expect(await nextPage.evaluate(() => window.vantri?.updates.getLastOutcome())).toMatchObject({
    status: 'not_applied',
    runningVersion: '1.1.4',
    quitReason: 'restart_to_update',
    installerResult: 'started',
  })
  expect(await check(nextPage)).toMatchObject(['update:downloaded', {}])
  expect(readInstallers(app)).toHaveLength(1)
})

test('damaged releases and those by other publishers are not installed, and repeated failures are reported', async ({
  install,
  service,
}) => {
  const { bucket } = service.get(releases)
  const dsn = `${service.apiUrl.replace('//', `//${'0'.repeat(32)}@`)}/crash-reports/1`
  const deployment = { crashReports: { production: dsn, development: '' } }
  const app = await install({ page: PAGE, machine: WINDOWS_MACHINE, manifest: { deployment } })
  const page = await app.page()
  bucket.release('1.2.0', { hasWrongChecksum: true })
  expect(await check(page)).toMatchObject([
    'update:error',
    { message: expect.stringContaining('sha512') },
    {},
  ])
  bucket.release('1.2.1', { publisher: 'Another publisher' })
  expect(await check(page)).toMatchObject([
    'update:error',
    { message: expect.stringContaining('signed') },
    {},
  ])
  await restart(page)
  expect(await readStatus(page)).toMatchObject({ currentVersion: '1.1.4' })

  bucket.release('1.1.4')
  expect(await check(page)).toEqual(['update:not-available'])
  bucket.simulateFault(500, { file: 'latest', times: 3 })
  const failures = [await check(page), await check(page), await check(page)]
  expect(failures.map(([name]) => name)).toEqual(['update:error', 'update:error', 'update:blocked'])
  expect(failures[2]?.[3]).toMatch(/\/Vantri%20Vavov%20Setup\.exe$/)
  const findCrashes = () => service.crashReports.reports.filter(({ type }) => type === 'event')
  await expect.poll(findCrashes).toMatchObject([{ content: { tags: { source: 'autoupdate' } } }])
  expect(await check(page)).toEqual(['update:not-available'])
  expect([findCrashes().length, readInstallers(app)]).toEqual([1, []])
})

test('a downloaded release stays available during an outage, and a withdrawn one is not installed', async ({
  install,
  startAgain,
  service,
  home,
}) => {
  const { bucket } = service.get(releases)
  const app = await install({ page: PAGE, machine: WINDOWS_MACHINE })
  const page = await app.page()
  bucket.release('1.2.0')
  expect(await check(page)).toMatchObject(['update:downloaded', { version: '1.2.0' }])
  const endFault = bucket.simulateFault(500, { file: 'latest' })
  for (let failures = 0; failures < 3; failures += 1)
    expect(await check(page)).toMatchObject(['update:downloaded', { version: '1.2.0' }])
  endFault()
  bucket.release('1.2.1', { hasWrongChecksum: true })
  expect(await check(page)).toMatchObject(['update:error', {}, {}])
  await app.quit()
  expect(await app.ended).toBe(0)
  expect(readData(home, 'pending-update.json')).toBeUndefined()

  const next = await startAgain(app)
  bucket.release('1.2.2')
  expect(await check(await next.page())).toMatchObject(['update:downloaded', { version: '1.2.2' }])
  bucket.release('1.1.4')
  expect(await check(await next.page())).toEqual(['update:not-available'])
  await next.quit()
  expect(await next.ended).toBe(0)
  expect([readInstallers(next), readData(home, 'pending-update.json')]).toEqual([[], undefined])
})

test('a required version stays required while the service is unavailable', async ({ install, service }) => {
  const { bucket } = service.get(releases)
  const app = await install({ page: PAGE, machine: WINDOWS_MACHINE })
  const page = await app.page()
  const readRequirement = () => page.evaluate(() => window.vantri?.updates.getRequirement())
  expect(await readRequirement()).toMatchObject({ level: 'none' })
  bucket.setRequirements({ minimumVersion: '1.2.0', requiredBy: '2026-12-31' })
  await check(page)
  const requirement = { level: 'required', minimumVersion: '1.2.0', requiredBy: '2026-12-31' }
  const first = await readRequirement()
  expect(first).toMatchObject(requirement)
  bucket.simulateFault(503)
  await check(page)
  expect(await readRequirement()).toEqual({ ...first, revision: Number(first?.revision) + 1 })
})

test('the app switches to another release channel and back, and keeps its channel when switching fails', async ({
  install,
  service,
  home,
}) => {
  const { bucket } = service.get(releases)
  const app = await install({ page: PAGE, machine: WINDOWS_MACHINE })
  const page = await app.page()
  bucket.release('1.2.0')
  bucket.release('1.3.0', { channel: 'beta' })
  bucket.downloadSeconds = 60
  await page.evaluate(() => window.vantri?.updates.check())
  await expect.poll(() => bucket.requests.at(-1)).toMatch(/^prod\/.*\.exe$/)
  bucket.downloadSeconds = 0
  const betaPage = await runAndWaitForRestart(app, () => switchChannel(page, 'beta'))
  expect(await readStatus(betaPage)).toMatchObject({ currentVersion: '1.3.0', settingsChannel: 'beta' })

  bucket.release('1.3.0')
  const prodPage = await runAndWaitForRestart(app, () => switchChannel(betaPage, 'prod'))
  expect(await readStatus(prodPage)).toMatchObject({ currentVersion: '1.3.0', settingsChannel: 'prod' })
  expect(readInstallers(app)).toMatchObject([{ version: '1.3.0' }])

  const settings = readData(home, 'channel-settings.json')
  bucket.release('1.4.0', { channel: 'beta' })
  bucket.simulateFault('break', { file: '.exe' })
  expect(await switchChannel(prodPage, 'beta')).toMatchObject({ success: false })
  expect(readData(home, 'channel-settings.json')).toEqual(settings)
  expect(await check(prodPage)).toEqual(['update:not-available'])
  expect(await switchChannel(prodPage, 'staging')).toEqual({
    success: false,
    error: 'Channel not available or has no releases',
  })
})

test('canceling a channel switch because of a call leaves no update to install', async ({
  install,
  service,
  home,
}) => {
  service.get(releases).bucket.release('1.3.0', { channel: 'beta' })
  const app = await install({ page: PAGE, machine: WINDOWS_MACHINE })
  const page = await app.page()
  await listCall(page, 'CONNECTED')
  const result = switchChannel(page, 'beta')
  const question = await app.nextBox()
  question.clickButton('Cancel')
  expect(await result).toMatchObject({ success: false })
  expect(await page.evaluate(() => Object(globalThis).receivedMessages.at(-1))).toMatchObject([
    'update:error',
    {},
    '',
  ])
  expect(await readStatus(page)).toMatchObject({ currentVersion: '1.1.4', settingsChannel: 'prod' })
  await restart(page)
  await listCall(page, 'ENDED')
  await app.quit()
  expect(await app.ended).toBe(0)
  const remainingFiles = ['pending-update.json', 'channel-settings.json'].map(name => readData(home, name))
  expect([readInstallers(app), ...remainingFiles]).toEqual([[], undefined, undefined])
})

test('an emergency rollback returns to the production channel without the page, and installs nothing', async ({
  install,
  service,
}) => {
  service.get(releases).bucket.release('1.3.0', { channel: 'beta' })
  const app = await install({
    page: PAGE,
    machine: WINDOWS_MACHINE,
    manifest: { version: '1.2.0', buildEnv: 'beta' },
    args: ['--emergency-rollback'],
  })
  const warning = await app.nextBox()
  expect(warning.title).toBe('Emergency Channel Rollback')
  const prodPage = await runAndWaitForRestart(app, () => warning.clickButton('OK'))
  expect(await readStatus(prodPage)).toMatchObject({ currentVersion: '1.2.0', settingsChannel: 'prod' })

  await prodPage.evaluate(() => window.vantri?.channels.switchChannel('beta'))
  expect(await check(prodPage)).toMatchObject(['update:downloaded', { version: '1.3.0' }])
  await app.pressShortcut('Shift+Alt+R')
  const question = await app.nextBox()
  expect(question.title).toBe('Emergency Rollback')
  const restartedPage = await runAndWaitForRestart(app, () => question.clickButton('Rollback & Restart'))
  expect(await readStatus(restartedPage)).toMatchObject({ currentVersion: '1.2.0', settingsChannel: 'prod' })
  expect(readInstallers(app)).toEqual([])
  expect(await check(restartedPage)).toMatchObject(['update:downloaded', { version: '1.1.4' }])
})

test('the app does not check for releases on a system without an installer', async ({ install, service }) => {
  const app = await install({ page: PAGE })
  expect(await check(await app.page())).toMatchObject([
    'update:error',
    { message: 'This system has no updates' },
    '',
  ])
  expect(service.get(releases).bucket.requests).not.toContainEqual(expect.stringContaining('latest'))
})

test('the edition of a partner without an update server requests no releases', async ({
  install,
  service,
}) => {
  const { bucket } = service.get(releases)
  const app = await install({ page: PAGE, manifest: { partnerId: `without-bucket-${process.pid}` } })
  const page = await app.page()
  expect(await check(page)).toMatchObject(['update:error', {}, ''])
  expect(await page.evaluate(() => window.vantri?.invoke('changelog:fetch-history'))).toBeNull()
  expect(await page.evaluate(() => window.vantri?.channels.validateChannel('prod'))).toMatchObject({
    exists: false,
  })
  expect(bucket.requests).toEqual([])
})

test('the app asks once how to continue if the account may not install updates', async ({
  service,
  home,
  started,
}) => {
  const deployment = { pages: service.webUrl, startupMessages: service.webUrl, serverTime: service.webUrl }
  const app = await startDesktopApp({
    entry: join(getBuildFolder('shell'), 'main.mjs'),
    args: ['--no-debug'],
    appData: home,
    env: { VANTRI_DEPLOYMENT: JSON.stringify(deployment), VANTRI_FORCE_UPDATE_PERMISSION_MISSING: '1' },
  })
  started.push(app)
  const page = await app.page()
  // Opens another page, because the page of the app would receive the messages instead of this test.
  await page.goto(`${service.webUrl}/version_info.json`)
  await page.evaluate(recordMessages)
  expect(await check(page)).toMatchObject(['update:permission-required', /^https:/])
  const question = await app.nextBox()
  expect(question.buttons).toEqual(['How to Fix', 'Not Now', 'Update Anyway'])
  expect(await check(page)).toMatchObject(['update:permission-required', {}])
  question.clickButton('Update Anyway')
  // An app that runs from source can't install updates.
  await expect.poll(() => check(page)).toMatchObject(['update:error', {}, ''])
})
