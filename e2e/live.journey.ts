import type { Page } from '@playwright/test'
import type { LocalService } from '../local-service/service'
import { openSignedIn } from './fixtures'
import { expect, test } from './telemetry-fixtures'

const SECOND_MS = 1000
const MINUTE_MS = 60 * SECOND_MS

/** How many texts the navigation tells to be unread. */
const findUnread = (page: Page) =>
  page.getByRole('navigation', { name: 'Main navigation' }).getByRole('link', { name: /^Text/ })

/** Lets time pass on both sides at once. */
async function passTime(page: Page, service: LocalService, totalMs: number, stepMs: number): Promise<void> {
  for (let passedMs = 0; passedMs < totalMs; passedMs += stepMs) {
    service.faults.clockSkewMs += stepMs
    await page.clock.runFor(stepMs)
  }
}

test('a text shows in the navigation of every tab within a second', async ({ context, service }) => {
  const first = await openSignedIn(context, service, 'anna')
  const second = await context.newPage()
  await second.goto('/contacts')
  for (const page of [first, second]) await expect(findUnread(page)).toContainText('3')
  await expect.poll(() => service.realtime.connections.filter(connection => connection.isOpen).length).toBe(2)
  service.realtime.receiveText({ text: 'Do you have time today?' })
  for (const page of [first, second]) await expect(findUnread(page)).toContainText('4', { timeout: SECOND_MS })
})
