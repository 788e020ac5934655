import type { Page } from '@playwright/test'
import { chromiumOptions } from '../scripts/chromium'
import { openBarePhone, PHONE_ARGUMENTS } from './bare-phone/open'
import { expect, test } from './fixtures'

test.use({
  hasPbx: true,
  launchOptions: chromiumOptions(PHONE_ARGUMENTS),
})

test('two pages hear each other through the PBX', async ({ browser, service }) => {
  const anna = await openBarePhone(browser, service, 'anna', 500)
  const jose = await openBarePhone(browser, service, 'jose', 800)
  await anna.evaluate(() => window.barePhone.call('1002'))
  await expect.poll(() => jose.evaluate(() => window.barePhone.isRinging())).toBe(true)
  await jose.evaluate(() => window.barePhone.pickUp())
  const measure = (page: Page) => page.evaluate(() => window.barePhone.measure())
  await expect.poll(() => measure(anna)).toBeCloseTo(800, -2)
  await expect.poll(() => measure(jose)).toBeCloseTo(500, -2)
})
