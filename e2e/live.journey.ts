/*
 * Keeps pages open through outages, expiring tokens, silence and a switch of the PBX, and checks
 * that they end with current data and the expected connections. The tests call the local service
 * directly to receive texts, change records or start faults, and a lasting fault is ended by the
 * function it returned. Long waits go through passTime, which needs the clock of the page or
 * context to be installed beforehand.
 */
import type { Page } from '@playwright/test'
import agentStatusChanges from '../local-service/records/agent-status-changes'
import agents from '../local-service/records/agents'
import callQueues from '../local-service/records/call-queues'
import hotelRooms from '../local-service/records/hotel-rooms'
import messageGroups from '../local-service/records/message-groups'
import { DENTAL_PBX_ID } from '../local-service/seed'
import type { LocalService } from '../local-service/service'
import { openSignedIn, signIn, switchPbx } from '../stage/signed-in-page'
import { expect, test } from './telemetry-fixtures'

const SECOND_MS = 1000
const MINUTE_MS = 60 * SECOND_MS

/** Finds the navigation button that shows this number of unread texts. */
const findTextsButton = (page: Page, unread: number) =>
  page.getByRole('button', { name: `Text, ${unread} new`, exact: true })

/**
 * The service keeps closed connections in its list too, which lets a later test read their close
 * codes.
 */
const findOpenConnections = (service: LocalService) =>
  service.realtime.connections.filter(connection => connection.isOpen)

/** Advances the clocks of the page and the service together. */
async function passTime(page: Page, service: LocalService, totalMs: number, stepMs: number): Promise<void> {
  // The service moves ahead first, so requests sent by timers in this step meet a service that has
  // reached the new time. Small steps keep both clocks close together. For 12 minutes in steps of
  // 10 seconds, the loop runs 72 times.
  for (let passedMs = 0; passedMs < totalMs; passedMs += stepMs) {
    service.faults.clockSkewMs += stepMs
    await page.clock.runFor(stepMs)
  }
}

test('a new text is counted in the navigation of every tab within a second', async ({ context, service }) => {
  const first = await openSignedIn(context, service, 'anna')
  const second = await context.newPage()
  await second.goto('/contacts')
  for (const page of [first, second]) await expect(findTextsButton(page, 3)).toBeVisible()
  // Both tabs must be connected before the text arrives. Otherwise a tab could count it while
  // loading, without a live event.
  await expect.poll(() => findOpenConnections(service)).toHaveLength(2)
  service.get(messageGroups).receiveText({ text: 'Do you have time today?' })
  for (const page of [first, second])
    await expect(findTextsButton(page, 4)).toBeVisible({ timeout: SECOND_MS })
})

test('five minutes after a long outage, a hidden page has reconnected and counts the texts received meanwhile', async ({
  context,
  service,
}) => {
  // A token life of 100 seconds is far shorter than the outage of 12 minutes, so the page also
  // needs a new token before it can recover.
  service.accounts.accessTokenSeconds = 100
  const page = await openSignedIn(context, service, 'anna')
  // An init script takes effect with the next load, hence the reload below.
  await page.addInitScript(() => Object.defineProperty(document, 'visibilityState', { value: 'hidden' }))
  await page.clock.install()
  await page.reload()
  await expect.poll(() => findOpenConnections(service)).toHaveLength(1)
  await expect(findTextsButton(page, 3)).toBeVisible()

  // New connections are refused before the existing one is cut, which leaves no gap for
  // reconnecting. The text that follows therefore arrives while the page has no connection.
  const acceptConnections = service.realtime.rejectConnections(Infinity)
  const endInterruption = service.faults.interruptResponse({ times: Infinity })
  service.realtime.interruptConnections()
  service.get(messageGroups).receiveText({ text: 'Do you have time today?' })
  await passTime(page, service, 12 * MINUTE_MS, 10 * SECOND_MS)
  acceptConnections()
  endInterruption()
  // Up to five simulated minutes pass in portions of 5 seconds, and the loop ends early once a
  // connection is open.
  let waitedMs = 0
  while (findOpenConnections(service).length === 0 && waitedMs < 5 * MINUTE_MS) {
    await passTime(page, service, 5 * SECOND_MS, SECOND_MS)
    waitedMs += 5 * SECOND_MS
  }
  await expect(findTextsButton(page, 4)).toBeVisible()
  expect(findOpenConnections(service)).toHaveLength(1)
})

/**
 * Each entry changes the data in its own way. The before pattern must match prior to the outage
 * and the after pattern once the page has recovered. Screens without an open function need no
 * further step, and anna signs in where no user is given.
 */
const WALL_SCREENS = [
  {
    name: 'queue dashboard',
    address: '/reporting/queue-dashboard',
    open: async (page: Page) => {
      await page.getByRole('combobox', { name: 'Select a call queue' }).click()
      await page.getByRole('option', { name: 'Appointments' }).click()
    },
    change: (service: LocalService) => void service.get(callQueues).join({ name: 'Jane Roe' }),
    before: /No information found/,
    after: /Jane Roe/,
  },
  {
    name: 'agent board',
    address: '/reporting/agent-status',
    change: (service: LocalService) => {
      // The texts of a row follow one another without spaces, so the patterns below expect digits
      // between the name and the status.
      const { states } = service.get(agents)
      for (const line of states.listLines(DENTAL_PBX_ID)) states.changeUserAgent(line, null, true)
    },
    before: /José Núñez\d+Offline/,
    after: /José Núñez\d+In Queue/,
  },
  {
    name: 'event log',
    address: '/reporting/event-log',
    change: (service: LocalService) => {
      const user = service.accounts.find('jose')
      const event = {
        pbxId: DENTAL_PBX_ID,
        user,
        status: 'Training',
        isLoggedIn: false,
        initiator: undefined,
      }
      service.get(agentStatusChanges).add(event)
    },
    before: /Lunch/,
    after: /Training/,
  },
  {
    name: 'hotel dashboard',
    username: 'felix',
    address: '/hotels',
    change: (service: LocalService) => service.get(hotelRooms).callForHelp('102'),
    before: /No Calls/,
    after: /Call placed to 999/,
  },
]

for (const { name, username = 'anna', address, open, change, before, after } of WALL_SCREENS) {
  test(`the ${name} shows current data again after an outage of two minutes`, async ({
    context,
    service,
  }) => {
    await context.clock.install()
    const page = await openSignedIn(context, service, username, address)
    await open?.(page)
    const main = page.getByRole('main')
    await expect(main).toContainText(before)

    const endOutage = service.faults.respondWith(502, { times: Infinity })
    await passTime(page, service, 2 * MINUTE_MS, 5 * SECOND_MS)
    // The retry button proves that the page has noticed the outage before the data changes.
    await expect(page.getByRole('button', { name: /^(Retry|Try again)/ }).first()).toBeVisible()
    // The change comes before the end of the outage, so answers that succeed afterwards already
    // contain it.
    change(service)
    endOutage()
    // Each attempt moves the clocks on by 5 seconds. The real timeouts of 100 ms let a failed
    // attempt end quickly, so that more simulated time can pass.
    await expect(async () => {
      await passTime(page, service, 5 * SECOND_MS, SECOND_MS)
      await expect(main).toContainText(after, { timeout: 100 })
      await expect(page.getByRole('button', { name: /^(Retry|Try again)/ })).toHaveCount(0, { timeout: 100 })
    }).toPass()
  })
}

test('a page stays connected while its access token expires twenty times', async ({ context, service }) => {
  service.accounts.accessTokenSeconds = 300
  const page = await openSignedIn(context, service, 'anna')
  await page.clock.install()
  await page.reload()
  await expect.poll(() => findOpenConnections(service)).toHaveLength(1)
  // Twenty token lives of 5 minutes make 100 minutes, passed in 300 steps of 20 seconds.
  await passTime(page, service, 20 * 5 * MINUTE_MS, 20 * SECOND_MS)
  await expect.poll(() => findOpenConnections(service)).toHaveLength(1)
  const closeCodes = service.realtime.connections.map(connection => connection.closeCode)
  // Code 1000 is a normal closure, expected at least once per expired token. Code 1006 means that
  // a connection broke off without a closing handshake.
  expect(closeCodes.filter(code => code === 1000).length).toBeGreaterThanOrEqual(20)
  expect(closeCodes).not.toContain(1006)
})

test('a connection without any messages is probed, and reported once', async ({ context, service }) => {
  // The page would otherwise run its timers in a worker, whose clock the test cannot control.
  await context.addInitScript(() => Reflect.deleteProperty(window, 'Worker'))
  const page = await openSignedIn(context, service, 'anna')
  await page.clock.install()
  // Messages are paused before the reload, so the new connection is silent from its start.
  service.realtime.pauseMessages()
  await page.reload()
  await expect.poll(() => findOpenConnections(service)).toHaveLength(1)
  await passTime(page, service, 2 * MINUTE_MS, SECOND_MS)
  const [connection] = findOpenConnections(service)
  // Two minutes of silence lead to two probes from the page but to a single report, made after 45
  // seconds.
  expect(connection?.received.map(({ eventType }) => eventType)).toEqual(['PONG', 'PONG'])
  const silenceEvents = service.analytics.events.filter(({ event }) => event === 'ws_silent_socket')
  expect(silenceEvents.map(({ properties }) => properties.afterMs)).toEqual([45 * SECOND_MS])
})

test('switching the PBX opens a new connection, without events of the previous PBX', async ({
  page,
  service,
}) => {
  await page.goto('/login')
  await signIn(page, service, 'jose')
  await page.getByRole('option', { name: 'Bright Smile Dental' }).click()
  await expect.poll(() => findOpenConnections(service)).toHaveLength(1)
  service.get(messageGroups).receiveText({ text: 'Do you have time today?' })
  await expect(findTextsButton(page, 4)).toBeVisible()

  await switchPbx(page, 'Müller Orthodontics')
  // The exact list shows that the connection of the previous PBX is closed and that one for PBX 8
  // is open.
  await expect.poll(() => findOpenConnections(service).map(({ pbxId }) => pbxId)).toEqual([8])
  // The fallback address satisfies the types. It has no parameters, so the check of pbxScope would
  // fail with it.
  const { searchParams } = service.realtime.connections.at(-1)?.address ?? new URL('http://localhost')
  // A null lastEventId means that the new connection does not resume from an event of the previous
  // PBX.
  expect([searchParams.get('pbxScope'), searchParams.get('lastEventId')]).toEqual([
    expect.stringMatching(/^8,/),
    null,
  ])
  service.get(messageGroups).receiveText({ text: 'And tomorrow?' })
  service.get(messageGroups).receiveText({ text: 'Hello', groupId: 3 })
  // Two texts arrive, but just the one for group 3 counts here, so the number is 1.
  await expect(findTextsButton(page, 1)).toBeVisible()
})
