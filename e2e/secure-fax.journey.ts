import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { createScannedFax } from '../local-service/documents/scanned-fax'
import { getChromiumLaunchOptions } from '../stage/chromium'
import { findAccessibilityFaults } from './accessibility'
import { expect, test } from './fixtures'

// The headless build of Chromium would download a PDF instead of showing it in a new tab.
test.use({ launchOptions: getChromiumLaunchOptions() })

async function tryPassword(page: Page, password: string) {
  await page.getByLabel('Extension password').fill(password)
  await page.keyboard.press('Enter')
}

test('a shared link to a fax opens with a password, without signing in', async ({ page, service }) => {
  await page.goto('/secure-fax/lab-results')
  await tryPassword(page, 'guess')
  await expect(page.getByText('The password you entered is incorrect.')).toBeVisible()
  await expect(page.getByText('Attempts remaining: 2')).toBeVisible()
  expect(await findAccessibilityFaults(page)).toEqual([])

  await tryPassword(page, service.accounts.find('anna').password)
  await expect(page.getByText('Page 1 of 5')).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Secure Fax Ready' })).toBeFocused()
  expect(await findAccessibilityFaults(page)).toEqual([])
  const downloading = page.waitForEvent('download')
  await page.getByRole('button', { name: 'Download Fax' }).click()
  const download = await downloading
  expect(download.suggestedFilename()).toBe('secure-fax.pdf')
  expect(readFileSync(await download.path())).toEqual(createScannedFax(5))
  const opening = page.waitForEvent('popup')
  await page.getByRole('button', { name: 'Open in New Tab' }).last().click()
  await (await opening).waitForURL(/^blob:/)
})

test('a link is locked after three wrong passwords, also at its old address', async ({ page }) => {
  await page.goto('/virtualfax/securefax/lab-results')
  for (const guess of ['one', 'two', 'three']) {
    await tryPassword(page, guess)
    await expect(page.getByRole('button', { name: 'Verifying password...' })).toHaveCount(0)
  }
  await expect(page.getByRole('heading', { name: 'Too Many Attempts' })).toBeVisible()
  await page.getByRole('button', { name: 'Check Again' }).click()
  await expect(page.getByRole('heading', { name: 'Too Many Attempts' })).toBeVisible()
})

test('a preview whose URL has expired can be fetched again with the password', async ({ page, service }) => {
  service.files.addressSeconds = -1
  await page.goto('/secure-fax/lab-results')
  await tryPassword(page, service.accounts.find('anna').password)
  await expect(page.getByRole('alert')).toHaveText('Failed to fetch preview (403)')
  service.files.addressSeconds = 10
  await page.getByRole('button', { name: 'Try Another Password' }).click()
  await tryPassword(page, service.accounts.find('anna').password)
  await expect(page.getByText('Page 1 of 5')).toBeVisible()
})
