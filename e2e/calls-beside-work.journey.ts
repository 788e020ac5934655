// A receptionist handles calls during other work without losing either.
import extensions from '../local-service/records/extensions'
import faxes from '../local-service/records/faxes'
import releases from '../local-service/records/releases'
import voicemails from '../local-service/records/voicemails'
import { expect, test } from './phone-fixtures'

const HOLD_TONE = 330

test.use({ build: 'release' })

test('a call is answered, held and ended beside an open fax form, and the fax can still be sent', async ({
  openDesk,
  service,
}) => {
  const { page } = await openDesk('anna', 500)
  const caller = service.pbx.getExternalPhone('+12025550101', 'Maria Lopez')
  const calls = page.getByRole('region', { name: 'Active Call' })
  await page.getByRole('button', { name: 'New Action' }).click()
  await page.getByRole('menuitem', { name: 'New Fax' }).click()
  const fax = page.getByRole('dialog', { name: 'New Fax' })
  await fax.getByRole('combobox', { name: 'From...' }).click()
  await page.getByRole('option').first().click()
  await fax.getByRole('combobox', { name: 'Recipient name or number' }).fill('2025550147')
  const file = { name: 'scan.txt', mimeType: 'text/plain', buffer: Buffer.from('scan') }
  await fax.locator('input[type=file]').setInputFiles([file])

  void caller.call('anna')
  await page.getByRole('button', { name: 'Accept Call' }).click()
  await expect.poll(() => caller.hears(500)).toBe(true)
  await fax.getByText('Include Cover Page').click()
  const note = fax.getByRole('textbox', { name: 'Cover page note' })
  await note.pressSequentially('Call ')
  await calls.getByRole('button', { name: 'Hold Call' }).click()
  await expect.poll(() => caller.hears(HOLD_TONE)).toBe(true)
  await page.keyboard.type('back.')
  await expect(note).toHaveValue('Call back.')

  // Clicks outside the dialog.
  await page.mouse.click(1200, 700)
  await fax.getByRole('button', { name: 'Send', exact: true }).focus()
  await page.keyboard.press('Tab')
  await page.keyboard.press('Tab')
  await expect(calls.getByRole('button', { name: 'End Call' })).toBeFocused()
  await page.keyboard.press('Escape')
  await page.keyboard.press('Enter')
  await expect(calls).toBeHidden()
  await expect(fax).toBeFocused()
  expect(caller.endSignal.aborted).toBe(true)

  await fax.getByRole('button', { name: 'Send', exact: true }).click()
  await expect(fax).toBeHidden()
  expect(service.get(faxes).uploads[0]?.map(({ name }) => name)).toEqual(['Cover Page.png', 'scan.txt'])
})

test('the page does not move when a call hides the banner about a new version, and shows it again', async ({
  openDesk,
  service,
}) => {
  service.get(releases).web.version = '7.0.0'
  const { page } = await openDesk('anna', 500)
  const banner = page.getByRole('region', { name: 'A new version' })
  await expect(banner).toBeVisible()
  // The banner grows when it appears.
  await expect.poll(async () => (await page.getByRole('banner').boundingBox())?.y).toBe(56)
  const positions = await page.evaluateHandle(() => {
    const all = new Set<number | undefined>()
    const readPosition = () => {
      all.add(document.querySelector('header')?.getBoundingClientRect().y)
      requestAnimationFrame(readPosition)
    }
    readPosition()
    return all
  })
  void service.pbx.getExternalPhone('5550101001').call('anna')
  await page.getByRole('button', { name: 'Accept Call' }).click()
  await expect(page.getByRole('button', { name: 'Hold Call' })).toBeVisible()
  await expect(banner).toBeHidden()
  await page.getByRole('button', { name: 'End Call' }).click()
  await expect(banner).toBeVisible()
  // A wrong height would only show after some frames, because it changes gradually.
  await page.waitForTimeout(200)
  expect(await positions.evaluate(all => [...all])).toEqual([56])
})

test('answering a call pauses voicemail playback in every tab', async ({ openDesk, service }) => {
  const { page } = await openDesk('anna', 500)
  const id = service.get(voicemails).leave({ name: 'Sita Rai', seconds: 120 })
  const play = async (tab: typeof page) => {
    await tab.goto(`/voicemails/${id}`)
    await tab.getByRole('main').getByRole('button', { name: 'Play', exact: true }).click()
    await expect(tab.getByRole('main').getByRole('button', { name: 'Pause', exact: true })).toBeVisible()
  }
  const otherTab = await page.context().newPage()
  await play(otherTab)
  await play(page)
  void service.pbx.getExternalPhone('+12025550101', 'Maria Lopez').call('anna')
  await page.getByRole('button', { name: 'Accept Call' }).click()
  for (const tab of [page, otherTab]) {
    await expect(tab.getByRole('main').getByRole('button', { name: 'Play', exact: true })).toBeVisible()
  }

  // The caller would hear the voicemail, so Space doesn't play it. It doesn't undo the last click either.
  await page.keyboard.press('Space')
  const mute = page.getByRole('button', { name: 'Mute Call' })
  await mute.click()
  await expect(mute).toHaveAttribute('aria-pressed', 'true')
  await page.keyboard.press('Space')
  await mute.press('Space')
  await expect(mute).toHaveAttribute('aria-pressed', 'false')
  await expect(page.getByRole('main').getByRole('button', { name: 'Play', exact: true })).toBeVisible()
})

test('a call goes on when its line is given to a colleague, and later ones ring only there', async ({
  openDesk,
  service,
}) => {
  const { page } = await openDesk('mia', 500)
  const caller = service.pbx.getExternalPhone('+12025550101', 'Maria Lopez')
  const line = service.get(extensions).collection.all.find(({ name }) => name === 'Mia Hart')
  if (!line) throw new Error('Mia has no line')
  void caller.call(line.uuid)
  await page.getByRole('button', { name: 'Accept Call' }).click()
  await expect.poll(() => caller.hears(500)).toBe(true)

  line.user_id = service.accounts.find('jose').id
  // This page requests the user's lines.
  await page.getByRole('button', { name: 'Settings' }).click()
  await page.getByRole('link', { name: 'Phone' }).click()
  await expect(page.getByRole('status').filter({ hasText: 'Mia Hart is no longer your line.' })).toBeVisible()
  await page.getByRole('button', { name: 'Web Phone', exact: true }).click()
  await expect(page.getByRole('main').getByRole('button', { name: 'End Call' })).toBeVisible()
  await expect.poll(() => caller.hears(500)).toBe(true)
  expect(caller.endSignal.aborted).toBe(false)
  caller.hangUp()

  await expect(page.getByRole('main').getByRole('button', { name: 'Activate Phone' })).toBeVisible()
  await expect.poll(() => caller.call(line.uuid)).toBe(480)
})
