// Users without a mouse open a record from a list, use it, and return to its row.
import type { Page } from '@playwright/test'
import { openSignedIn } from '../stage/signed-in-page'
import { expect, test } from './fixtures'

const WIDE = 1280
/** At this width the list covers the details. */
const NARROW = 683

const SECTIONS = [
  ['/calls', WIDE],
  ['/calls', NARROW],
  ['/voicemails', WIDE],
  ['/voicemails', NARROW],
  ['/faxes', WIDE],
  ['/contacts', WIDE],
  ['/call-analytics', WIDE],
] as const

const MAX_PRESSES = 15
/** Matches the buttons and fields of an open record that the Tab key reaches after its title. */
const BUTTONS = '[data-open-record] :is(button, input):not([tabindex="-1"], :has(~ div h2))'

const countUnreachedButtons = (page: Page) =>
  page.locator(BUTTONS).evaluateAll(buttons => {
    document.activeElement?.setAttribute('data-reached', '')
    return buttons.filter(button => !button.hasAttribute('data-reached')).length
  })

for (const [address, width] of SECTIONS) {
  test(`${address} at ${width} px: the keyboard reaches a record, all of its buttons, and its row again`, async ({
    context,
    service,
  }) => {
    const page = await openSignedIn(context, service, 'anna', address)
    await page.setViewportSize({ width, height: 720 })
    // An opened fax leaves the list of unread ones, and the next one takes its place.
    const row = page.getByRole('main').locator(`[data-scrolling-list] a[href^="${address}/"]`).nth(1)
    await row.press('Enter')
    const heading = page.locator('[data-open-record]').getByRole('heading', { level: 2 }).first()
    await expect(heading).toBeFocused()
    await page.goBack()
    await expect(row).toBeFocused()

    await page.keyboard.press('Enter')
    await expect(heading).toBeFocused()
    await expect(page.locator(BUTTONS).nth(3)).toBeVisible()
    for (let presses = 0; (await countUnreachedButtons(page)) > 0; presses++) {
      expect(presses).toBeLessThan(MAX_PRESSES)
      await page.keyboard.press('Tab')
      await expect(page.locator('body')).not.toBeFocused()
    }

    // The first press may close the tooltip of a button.
    await page.keyboard.press('Escape')
    await page.keyboard.press('Escape')
    await expect(row).toBeFocused()
    await page.keyboard.press('Enter')
    await expect(heading).toBeFocused()
  })
}
