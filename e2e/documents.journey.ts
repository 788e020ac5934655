import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { createScannedFax } from '../local-service/documents/scanned-fax'
import type { LocalService } from '../local-service/service'
import { getChromiumLaunchOptions } from '../stage/chromium'
import { expect, test } from './fixtures'

// Chromium's headless build has no PDF viewer, which printing needs.
test.use({ build: 'kit', launchOptions: getChromiumLaunchOptions() })

const openFile = (page: Page, service: LocalService, name: string) =>
  page.goto(`/kit/documents?file=${encodeURIComponent(service.files.getAddress(name))}`)

const PAGE_THREE = [
  '-------',
  '-------',
  '--###--',
  '----#--',
  '--###--',
  '----#--',
  '--###--',
  '-------',
  '-------',
]

/** Returns the rows of dots of the displayed page, with `#` for black and `-` for white. */
const readDots = (page: Page) =>
  page.locator('canvas').evaluate((canvas: HTMLCanvasElement) => {
    const [columns, rows] = canvas.width < canvas.height ? [7, 9] : [9, 7]
    const size = canvas.width / columns
    return Array.from({ length: rows }, (_row, row) =>
      Array.from({ length: columns }, (_column, column) => {
        const dot = canvas.getContext('2d')?.getImageData((column + 0.5) * size, (row + 0.5) * size, 1, 1)
        return dot && dot.data[0] === 0 ? '#' : '-'
      }).join(''),
    )
  })

test('a scanned fax is viewed, downloaded and printed, even after its address has expired', async ({
  page,
  service,
}) => {
  const consoleErrors: string[] = []
  page.on('console', message => {
    if (['warning', 'error'].includes(message.type())) consoleErrors.push(message.text())
  })
  // The print dialog of the browser would block the test.
  await page.addInitScript(() => {
    window.print = () => window.top?.postMessage('printed')
  })
  await openFile(page, service, 'scanned-fax.pdf')
  await expect(page.getByText('Page 1 of 5')).toBeVisible()
  await page.keyboard.press('ArrowRight')
  await page.getByRole('button', { name: 'Next page' }).click()
  await expect(page.getByText('Page 3 of 5').first()).toBeVisible()
  await expect.poll(() => readDots(page)).toEqual(PAGE_THREE)
  await page.getByRole('button', { name: 'Rotate' }).click()
  const rotatedDots = [...'-------'].map((_, column) =>
    PAGE_THREE.map(row => row[column])
      .reverse()
      .join(''),
  )
  await expect.poll(() => readDots(page)).toEqual(rotatedDots)

  service.files.expireAddresses()
  const downloading = page.waitForEvent('download')
  await page.getByRole('button', { name: 'Download' }).click()
  const download = await downloading
  expect(download.suggestedFilename()).toBe('letter.pdf')
  expect(readFileSync(await download.path())).toEqual(createScannedFax(5))

  const opening = page.context().waitForEvent('page')
  await page.getByRole('button', { name: 'Open in New Tab' }).click()
  const tab = await opening
  await tab.waitForURL(/^blob:/)
  const openedFile = await page.evaluate(async address => (await fetch(address)).text(), tab.url())
  expect(openedFile).toBe(createScannedFax(5).toString())
  await tab.close()

  const printed = page.evaluate(() => new Promise(resolve => window.addEventListener('message', resolve)))
  await page.keyboard.press('Control+p')
  await printed
  const printedFile = await page
    .locator('iframe')
    .evaluate(async (frame: HTMLIFrameElement) => (await fetch(frame.src)).text())
  expect(printedFile).toBe(createScannedFax(5).toString())
  expect(consoleErrors).toEqual([])
})

test('a document with a damaged first page shows an error instead of a blank page', async ({
  page,
  service,
}) => {
  const damaged = createScannedFax(5).toString('latin1').replace('3 0 obj', '       ')
  await page.route('**/scanned-fax.pdf*', async route => {
    await route.fulfill({ response: await route.fetch(), body: Buffer.from(damaged, 'latin1') })
  })
  await openFile(page, service, 'scanned-fax.pdf')
  await expect(page.getByText('Unable to load this file')).toBeVisible()
})

test('an unreadable file shows an error and is not printed', async ({ page, service }) => {
  await openFile(page, service, 'unreadable.pdf')
  await expect(page.getByText('Unable to load this file')).toBeVisible()
  await page.keyboard.press('Control+p')
  await expect(page.getByText('Failed to print file.')).toBeVisible()
})
