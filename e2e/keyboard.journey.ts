// A receptionist who uses no mouse, and sees the pages at 200 % zoom.
import type { Locator, Page } from '@playwright/test'
import { expect, test } from './phone-fixtures'

const ZOOMED = { width: 683, height: 384 }

test.use({ build: 'release' })

test('calls are answered and transferred by keyboard alone at 200 % zoom', async ({ openDesk, service }) => {
  const caller = service.pbx.outside('+12025550101', 'Jane Roe')
  const [{ page }, mia] = await Promise.all([openDesk('anna', 500), openDesk('mia', 800)])
  await page.setViewportSize(ZOOMED)
  await expect(page.getByRole('heading', { name: 'Calls', exact: true })).toBeFocused()
  await tabTo(page, page.getByRole('button', { name: 'Web Phone', exact: true }), 'Shift+Tab')
  await press(page, 'Enter')
  await expect(page.getByRole('heading', { name: 'Web Phone' })).toBeFocused()

  void caller.call('anna')
  await expect(page.getByRole('button', { name: 'Accept Call' })).toBeFocused()
  await press(page, 'Enter')
  const main = page.getByRole('main')
  await expect(main.getByRole('button', { name: 'Transfer', exact: true })).toBeEnabled()
  await tabTo(page, main.getByRole('button', { name: 'Transfer', exact: true }))
  await press(page, 'Enter')
  await expect(page.getByRole('textbox', { name: 'Transfer to number' })).toBeFocused()
  const colleague = main.getByRole('button', { name: 'Transfer Call: Mia Hart, 1003' })
  await tabTo(page, colleague)
  await expect(colleague).toBeInViewport({ ratio: 1 })
  await press(page, 'Enter')
  await mia.page.getByRole('button', { name: 'Accept Call' }).click()
  await expect.poll(() => caller.hears(800)).toBe(true)
  await expect(page.getByRole('textbox', { name: 'Phone number to call' })).toBeFocused()
})

/** Presses a key as a user would, who needs to know where the focus is. */
async function press(page: Page, key: string): Promise<void> {
  expect(await page.evaluate(() => document.activeElement === document.body)).toBe(false)
  await page.keyboard.press(key)
}

async function tabTo(page: Page, target: Locator, key = 'Tab'): Promise<void> {
  const isFocused = () => target.evaluate(element => element === document.activeElement)
  for (let presses = 0; presses < 15 && !(await isFocused()); presses++) await press(page, key)
  await expect(target).toBeFocused()
}
