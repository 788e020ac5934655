import type { Page } from '@playwright/test'

/** Selects six o'clock on the last day that the scheduler offers, by keyboard. */
export async function selectExampleWakeupTime(page: Page): Promise<void> {
  await page.getByRole('combobox', { name: 'Day' }).click()
  await page.keyboard.press('End')
  await page.keyboard.press('Enter')
  await page.getByRole('combobox', { name: 'Time' }).click()
  await page.keyboard.type('6a')
  await page.keyboard.press('Enter')
}
