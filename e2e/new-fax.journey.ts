import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { BrowserContext, Page, Route } from '@playwright/test'
import faxes from '../local-service/records/faxes'
import type { LocalService } from '../local-service/service'
import { FaxStatus } from '../renderer/core/formats/call-records'
import { openSignedIn } from '../stage/signed-in-page'
import { dropFromOutside } from './drag-fixtures'
import { expect, test } from './fixtures'
import { createLockedPdf, createPdfWithRevisedPages } from './pdf-fixtures'

const MEGABYTE = 1024 * 1024
const text = (name: string, content: string) => ({
  name,
  mimeType: 'text/plain',
  buffer: Buffer.from(content),
})

/** Opens the list of calls, which has finished loading once its heading has the focus. */
async function openCalls(context: BrowserContext, service: LocalService): Promise<Page> {
  const page = await openSignedIn(context, service, 'anna')
  await expect(page.getByRole('heading', { name: 'Calls' })).toBeFocused()
  return page
}

async function openEmptyForm(page: Page) {
  await page.getByRole('button', { name: 'New Action' }).click()
  await page.getByRole('menuitem', { name: 'New Fax' }).click()
  return page.getByRole('dialog', { name: 'New Fax' })
}

async function openForm(page: Page) {
  const dialog = await openEmptyForm(page)
  await dialog.getByRole('combobox', { name: 'From...' }).click()
  await page.getByRole('option').first().click()
  await dialog.getByRole('combobox', { name: 'Recipient name or number' }).fill('(202) 555-0147 x12')
  return dialog
}

test('a fax contains its cover page first, then the documents in the order chosen by keyboard', async ({
  context,
  service,
}) => {
  const page = await openCalls(context, service)
  const dialog = await openForm(page)
  const send = dialog.getByRole('button', { name: 'Send', exact: true })
  await expect(send).toBeDisabled()
  const picker = dialog.locator('input[type=file]')
  await picker.setInputFiles([text('scan.txt', 'first')])
  const recipient = dialog.getByRole('combobox', { name: 'Recipient name or number' })
  const number = await recipient.inputValue()
  await recipient.fill(`${number} / 202-555-0143`)
  await recipient.press('Tab')
  await expect(recipient).toHaveAccessibleErrorMessage('Invalid phone number')
  await expect(send).toBeDisabled()
  await recipient.fill(number)
  await expect(send).toBeEnabled()
  await picker.setInputFiles([text('scan.txt', 'José')])
  await dialog.getByRole('button', { name: 'Move scan.txt up' }).last().press('Enter')
  await expect(page.locator('[aria-live="polite"]').first()).toContainText('moved to position 1 of 2')
  await dialog.getByText('Include Cover Page').click()
  await dialog.getByRole('textbox', { name: 'Cover page note' }).fill('Please call back.')
  await dialog.getByRole('button', { name: 'Preview Cover Page.png' }).press('Enter')
  const sheet = page.getByRole('dialog', { name: 'Cover Page.png' })
  await expect(sheet.getByRole('img')).toHaveJSProperty('naturalHeight', 1056)
  await page.keyboard.press('Escape')
  await expect(sheet).toBeHidden()
  await dialog.getByRole('button', { name: 'Preview scan.txt' }).first().press('Enter')
  await expect(page.frameLocator('iframe[title="scan.txt"]').locator('body')).toHaveText('José')
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog', { name: 'scan.txt' })).toBeHidden()
  await send.press('Enter')
  await expect(dialog.getByRole('progressbar')).toBeVisible()
  await expect(
    page.getByRole('status').filter({ hasText: 'Your fax has been added to the queue' }),
  ).toBeVisible()
  await expect(dialog).toBeHidden()

  const [upload] = service.get(faxes).uploads
  expect(upload?.map(({ name }) => name)).toEqual(['Cover Page.png', 'scan.txt', 'scan.txt'])
  expect(await Promise.all(upload?.slice(1).map(file => file.text()) ?? [])).toEqual(['José', 'first'])
  await openEmptyForm(page)
  await expect(dialog.getByRole('combobox', { name: 'Recipient name or number' })).toHaveValue('')
  await expect(dialog.getByRole('combobox', { name: 'Recipient name or number' })).toBeFocused()
  await expect(dialog.getByRole('button', { name: 'Preview scan.txt' })).toHaveCount(0)
  await page.goto('/faxes')
  await page.getByRole('main').getByRole('button', { name: 'All', exact: true }).click()
  await expect(page.getByRole('main').getByRole('listitem').first()).toContainText(
    /\(202\) 555-0147(?! ext).*Processing/,
  )
})

test('a confirmation address is sent with the fax, although the user has not pressed Enter', async ({
  context,
  service,
}) => {
  const page = await openCalls(context, service)
  const dialog = await openForm(page)
  await dialog.locator('input[type=file]').setInputFiles([text('scan.txt', 'first')])
  await dialog.getByText('Send Email Confirmation').click()
  await dialog.getByRole('textbox', { name: 'Confirmation emails' }).fill('anna@practice.example')
  const send = dialog.getByRole('button', { name: 'Send', exact: true })
  await send.hover()
  const bounds = await send.boundingBox()
  await page.mouse.down()
  await expect(send).toBeFocused()
  expect(await send.boundingBox()).toEqual(bounds)
  await page.mouse.up()
  await expect(dialog).toBeHidden()
  const sent = service.requests.findLast(({ method, path }) => method === 'POST' && path.includes('fax'))
  expect(sent?.body).toMatchObject({ email_confirmation_to: 'anna@practice.example' })
})

test('rejected and oversized files are named, and a failed fax shows an error', async ({
  context,
  service,
}) => {
  const page = await openCalls(context, service)
  const dialog = await openForm(page)
  const send = dialog.getByRole('button', { name: 'Send', exact: true })
  const picker = dialog.locator('input[type=file]')
  await picker.setInputFiles([
    { name: 'setup.exe', mimeType: 'application/x-msdownload', buffer: Buffer.from('MZ') },
  ])
  await expect(dialog.getByRole('alert')).toHaveText('This file type is not supported - (exe)')

  // The page creates this file itself, because transferring 25 MB to it would be slow.
  await picker.evaluate((input, size) => {
    const transfer = new DataTransfer()
    transfer.items.add(new File([new Uint8Array(size)], 'full.txt', { type: 'text/plain' }))
    if (input instanceof HTMLInputElement) input.files = transfer.files
    input.dispatchEvent(new Event('change', { bubbles: true }))
  }, 25 * MEGABYTE)
  await expect(send).toBeEnabled()
  await picker.setInputFiles([text('more.txt', 'b')])
  await expect(dialog).toContainText('Exceeded by 1 B')
  await expect(send).toBeDisabled()
  await dialog.getByRole('button', { name: 'Remove full.txt' }).click()
  await expect(send).toBeEnabled()

  // The user removes a document while others are added. The page reports the rejected file first.
  await picker.evaluate(input => {
    new MutationObserver((_changes, observer) => {
      const remove = document.querySelector<HTMLElement>('[aria-label="Remove more.txt"]')
      if (!document.querySelector('[role=alert]')) return
      observer.disconnect()
      remove?.click()
    }).observe(document.body, { childList: true, subtree: true })
    const transfer = new DataTransfer()
    for (const name of ['letter.txt', 'setup.exe']) transfer.items.add(new File(['Hello'], name))
    if (input instanceof HTMLInputElement) input.files = transfer.files
    input.dispatchEvent(new Event('change', { bubbles: true }))
  })
  await expect(dialog.getByRole('button', { name: 'Remove more.txt' })).toHaveCount(0)
  await expect(dialog.getByRole('button', { name: 'Remove letter.txt' })).toBeVisible()

  service.faults.respondWith(503, { route: 'POST /faxes/' })
  await send.click()
  await expect(
    page.getByRole('status').filter({ hasText: 'There was a problem sending your fax' }),
  ).toBeVisible()
  expect(service.get(faxes).uploads).toEqual([])
  await expect(send).toBeFocused()
})

test('an interrupted fax is not listed; after an expired session it is sent once, and its status updates by itself', async ({
  context,
  service,
}) => {
  const page = await openCalls(context, service)
  const dialog = await openForm(page)
  await dialog.locator('input[type=file]').setInputFiles([text('letter.txt', 'Hello')])
  const send = dialog.getByRole('button', { name: 'Send', exact: true })
  service.faults.interruptResponse({ route: 'POST /faxes/' })
  await send.click()
  await expect(
    page.getByRole('status').filter({ hasText: 'There was a problem sending your fax' }),
  ).toBeVisible()

  // The form has kept its content. The second attempt succeeds, although the access token has expired.
  service.accounts.expireAccessToken('anna')
  await send.click()
  await expect(
    page.getByRole('status').filter({ hasText: 'Your fax has been added to the queue' }),
  ).toBeVisible()
  expect(service.get(faxes).uploads).toHaveLength(1)

  await page.clock.install()
  await page
    .getByRole('navigation')
    .getByRole('button', { name: /^Fax, / })
    .click()
  const main = page.getByRole('main')
  await main.getByRole('button', { name: 'All', exact: true }).click()
  const newest = main.getByRole('listitem').first()
  await expect(newest).toContainText('Processing')
  service.get(faxes).finishAll(FaxStatus.Succeeded)
  await page.clock.fastForward(60_000)
  await expect(newest).toContainText('Sent')
})

test('two faxes to one number that failed during an outage both reach the service when they are sent again', async ({
  context,
  service,
}, testInfo) => {
  const page = await openCalls(context, service)
  const sendDocument = async (name: string) => {
    const dialog = await openForm(page)
    await dialog.locator('input[type=file]').setInputFiles([testInfo.outputPath(name)])
    await dialog.getByRole('button', { name: 'Send', exact: true }).click()
    return dialog
  }
  const documents = ['referral.txt', 'x-ray.txt']
  for (const name of documents) writeFileSync(testInfo.outputPath(name), name)
  const endOutage = service.faults.respondWith(503, {
    route: 'POST /faxes/',
    times: Number.POSITIVE_INFINITY,
  })
  for (const name of documents) {
    const dialog = await sendDocument(name)
    await expect(
      page.getByRole('status').filter({ hasText: 'There was a problem sending your fax' }).first(),
    ).toBeVisible()
    await dialog.getByRole('button', { name: 'Close' }).click()
    await expect(dialog).toBeHidden()
  }
  endOutage()
  for (const name of documents) await expect(await sendDocument(name)).toBeHidden()
  expect(service.get(faxes).uploads.map(([document]) => document?.name)).toEqual(documents)
})

test('a dropped folder, a signed PDF and a long note arrive complete and in order', async ({
  context,
  service,
}, testInfo) => {
  // The cover page is an image, so its text is recorded while it is drawn to the canvas.
  await context.addInitScript(() => {
    const drawn: { text: string; right: number; bottom: number }[] = []
    const { fillText } = CanvasRenderingContext2D.prototype
    CanvasRenderingContext2D.prototype.fillText = function (text, x, y) {
      const { width, actualBoundingBoxDescent } = this.measureText(text)
      drawn.push({ text, right: x + width, bottom: y + actualBoundingBoxDescent })
      fillText.call(this, text, x, y)
    }
    Object.assign(window, { drawn })
  })
  const page = await openCalls(context, service)
  const dialog = await openForm(page)
  const folder = testInfo.outputPath('scans')
  const consent = testInfo.outputPath('consent.pdf')
  mkdirSync(folder)
  for (const number of [11, 8, 10, 7, 1, 12, 2, 9, 3, 6, 4, 5]) {
    writeFileSync(join(folder, `scan-${number}.png`), `page ${number}`)
  }
  writeFileSync(consent, createPdfWithRevisedPages(3))
  const zone = await dialog.getByRole('button', { name: /^Drag and drop file here/ }).boundingBox()
  if (!zone) throw new Error('The drop zone is hidden.')
  await dropFromOutside(page, zone, { files: [folder, consent] })
  await expect(dialog.getByRole('button', { name: /^Preview scan/ })).toHaveCount(12)

  await dialog.getByText('Include Cover Page').click()
  const note = dialog.getByRole('textbox', { name: 'Cover page note' })
  const send = dialog.getByRole('button', { name: 'Send', exact: true })
  const lines = Array.from({ length: 32 }, (_, index) => `Line ${index + 1}`)
  const address = `https://records.example/${'patient'.repeat(20)}`
  await note.fill([...lines, address, 'one', 'two'].join('\n'))
  await expect(dialog).toContainText('This note fills 36 lines. The cover page has room for 35')
  await expect(send).toBeDisabled()
  await note.fill([...lines, address, 'The end'].join('\n'))
  await expect(dialog).not.toContainText('This note fills')
  await send.click()
  await expect(
    page.getByRole('status').filter({ hasText: 'Your fax has been added to the queue' }),
  ).toBeVisible()

  const upload = service.get(faxes).uploads[0] ?? []
  const scans = Array.from({ length: 12 }, (_, index) => `scan-${index + 1}.png`)
  expect(upload.map(({ name }) => name)).toEqual(['Cover Page.png', 'consent.pdf', ...scans])
  const pages = Array.from({ length: 12 }, (_, index) => `page ${index + 1}`)
  expect(await Promise.all(upload.slice(2).map(file => file.text()))).toEqual(pages)
  const drawn = await page.evaluate(
    () => (window as unknown as { drawn: { text: string; right: number; bottom: number }[] }).drawn,
  )
  const texts = drawn.map(({ text }) => text)
  expect(texts).toContain('16 (including cover page)')
  const noteTexts = texts.slice(texts.indexOf('NOTES:') + 1)
  expect(noteTexts.slice(0, 32)).toEqual(lines)
  expect(noteTexts.slice(32).join('')).toBe(`${address}The end`)
  expect(Math.max(...drawn.map(({ right }) => right))).toBeLessThanOrEqual(776)
  expect(Math.max(...drawn.map(({ bottom }) => bottom))).toBeLessThan(1_016)
})

test('documents that are empty, locked or changed on disk are named and never sent', async ({
  context,
  service,
}, testInfo) => {
  const page = await openCalls(context, service)
  const dialog = await openForm(page)
  const send = dialog.getByRole('button', { name: 'Send', exact: true })
  const picker = dialog.locator('input[type=file]')
  await picker.setInputFiles([text('empty.txt', ''), text('letter.txt', 'Hello')])
  await expect(dialog.getByRole('alert')).toHaveText("Empty files can't be sent: empty.txt")
  await expect(send).toBeEnabled()

  await picker.setInputFiles([
    { name: 'locked.pdf', mimeType: 'application/pdf', buffer: createLockedPdf() },
    { name: 'odd.pdf', mimeType: 'application/pdf', buffer: Buffer.from('No PDF at all.') },
  ])
  await expect(dialog).toContainText(/locked\.pdf \(.*\) – Needs a password/)
  await expect(dialog).toContainText('odd.pdf (14 B) – Possibly damaged')
  await expect(send).toBeDisabled()
  await dialog.getByRole('button', { name: 'Remove locked.pdf' }).click()
  await expect(send).toBeEnabled()

  const report = testInfo.outputPath('report.txt')
  writeFileSync(report, 'draft')
  await picker.setInputFiles(report)
  await expect(send).toBeEnabled()
  writeFileSync(report, 'final version')
  await send.click()
  await expect(
    page.getByRole('status').filter({ hasText: 'There was a problem sending your fax' }),
  ).toContainText('report.txt has changed since it was added')
  await expect(dialog).toContainText('report.txt (5 B) – Changed since it was added')
  await expect(send).toBeDisabled()
  expect(service.get(faxes).uploads).toEqual([])

  await dialog.getByRole('button', { name: 'Remove report.txt' }).click()
  await picker.setInputFiles(report)
  await send.click()
  await expect(
    page.getByRole('status').filter({ hasText: 'Your fax has been added to the queue' }),
  ).toBeVisible()
  const [upload = []] = service.get(faxes).uploads
  expect(await Promise.all(upload.map(file => file.text()))).toEqual([
    'Hello',
    'No PDF at all.',
    'final version',
  ])
})

test('a fax is not sent while a dropped folder is still being read, and the other documents can be changed', async ({
  context,
  service,
}, testInfo) => {
  // The folder is read once the test calls `finishReading`, as if it were on a slow file server.
  await context.addInitScript(() => {
    const readingFinished = new Promise<void>(resolve => Object.assign(window, { finishReading: resolve }))
    const item = DataTransferItem.prototype as unknown as { getAsFileSystemHandle: () => Promise<unknown> }
    const { getAsFileSystemHandle } = item
    item.getAsFileSystemHandle = async function () {
      const handle = getAsFileSystemHandle.call(this)
      await readingFinished
      return handle
    }
  })
  const page = await openCalls(context, service)
  const dialog = await openForm(page)
  const send = dialog.getByRole('button', { name: 'Send', exact: true })
  await dialog.locator('input[type=file]').setInputFiles([text('a.txt', 'a'), text('b.txt', 'b')])
  await expect(send).toBeEnabled()
  const folder = testInfo.outputPath('scans')
  mkdirSync(folder)
  writeFileSync(join(folder, 'scan.png'), 'scan')
  const zone = await dialog.getByRole('button', { name: /^Drag and drop file here/ }).boundingBox()
  if (!zone) throw new Error('The drop zone is hidden.')
  await dropFromOutside(page, zone, { files: [folder] })
  await expect(dialog.getByRole('button', { name: 'Loading' })).toBeVisible()
  await expect(send).toBeDisabled()
  await dialog.getByRole('button', { name: 'Remove a.txt' }).click()
  await page.evaluate(() => (window as unknown as { finishReading: () => void }).finishReading())
  await expect(dialog.getByRole('button', { name: /^Preview/ })).toHaveCount(2)
  await expect(dialog.getByRole('button', { name: 'Preview a.txt' })).toHaveCount(0)
  await expect(send).toBeEnabled()
})

for (const [name, script] of [
  ['New Fax', 'new-fax-modal'],
  ['New Thread', 'new-text-modal'],
] as const) {
  test(`a number typed before the script of "${name}" has loaded is entered into the form`, async ({
    context,
    service,
  }) => {
    const delayedRoutes: Route[] = []
    await context.route(`**/${script}-*.js`, route => void delayedRoutes.push(route))
    const page = await openCalls(context, service)
    await page.getByRole('button', { name: 'New Action' }).click()
    await page.getByRole('menuitem', { name }).click()
    await page.keyboard.type('2025550199')
    await expect.poll(() => delayedRoutes.length).toBe(1)
    await delayedRoutes[0]?.continue()
    const recipient = page
      .getByRole('dialog', { name })
      .getByRole('combobox', { name: 'Recipient name or number' })
    await expect(recipient).toHaveValue('(202) 555-0199')
    await expect(recipient).toBeFocused()
  })
}
