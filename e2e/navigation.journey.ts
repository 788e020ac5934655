import type { Page } from '@playwright/test'
import { findPaleTexts, findSeriousFaults } from './accessibility'
import { expect, openSignedIn, test } from './fixtures'

const PRACTICE = 'Bright Smile Dental | Vantri Vavov'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })

/** Steps back until this button has the focus, as somebody does who works without a mouse. */
async function stepBackTo(page: Page, name: string | RegExp): Promise<void> {
  const target = button(page, name)
  await expect(async () => {
    await page.keyboard.press('Shift+Tab')
    await expect(target).toBeFocused({ timeout: 1 })
  }).toPass({ intervals: [0] })
}

async function expectHeading(page: Page, name: string): Promise<void> {
  await expect(page.getByRole('heading', { name, exact: true, level: 1 })).toBeFocused()
  await expect(page).toHaveTitle(`${name} – ${PRACTICE}`)
}

for (const width of [1280, 480]) {
  test(`every section is reached by keyboard alone in a window of ${width} px`, async ({
    context,
    service,
  }) => {
    const manyFaxes = { count: 1000, next: null, previous: null, results: [] }
    service.faults.answer(200, { route: 'GET /faxes/', times: Infinity, body: manyFaxes })
    const page = await openSignedIn(context, service, 'anna')
    await page.setViewportSize({ width, height: 640 })
    await expect(button(page, 'Fax, 999+ new')).toBeVisible()
    await page.reload()
    await expect(page).toHaveTitle(`Calls – ${PRACTICE}`)

    const skipLink = page.getByRole('link', { name: 'Skip to main content' })
    await expect(skipLink).not.toBeInViewport()
    await page.keyboard.press('Tab')
    await expect(skipLink).toBeInViewport()
    await page.keyboard.press('Enter')
    await expect(page.getByRole('main')).toBeFocused()

    for (const section of ['Missed Calls', 'Voicemail', 'Text', 'Fax', 'Contacts', 'Web Phone', 'Admin']) {
      await stepBackTo(page, new RegExp(`^${section}(, \\S+ new)?$`))
      await page.keyboard.press('Enter')
      await expectHeading(page, section)
    }
    await stepBackTo(page, 'Reporting')
    await page.keyboard.press('Enter')
    await page.keyboard.press('Tab')
    await expect(button(page, 'Queue Dashboard')).toBeFocused()
    await page.keyboard.press('Enter')
    await expectHeading(page, 'Reporting')
    expect(await findSeriousFaults(page)).toEqual([])

    await stepBackTo(page, 'Collapse')
    await page.keyboard.press('Enter')
    await expect(button(page, 'Expand')).toBeFocused()
    await stepBackTo(page, 'Reporting')
    await expect(page.getByRole('tooltip')).toHaveText('Reporting')
    await page.keyboard.press('Enter')
    await expect(button(page, 'Queue Dashboard')).toBeFocused()
    await page.keyboard.press('Escape')
    await expect(button(page, 'Reporting')).toBeFocused()
    expect(await findSeriousFaults(page)).toEqual([])

    await page.reload()
    await button(page, 'Expand').press('Enter')
    await expect(button(page, 'Collapse')).toBeFocused()
    await expect(button(page, 'Agent Status')).toBeVisible()
  })
}

test('the navigation can be read in every theme, by day and by night', async ({ context, service }) => {
  const page = await openSignedIn(context, service, 'anna')
  await button(page, 'Reporting').click()
  await button(page, 'Agent Status').click()
  expect(await findPaleTexts(page, 'nav')).toEqual([])
})
