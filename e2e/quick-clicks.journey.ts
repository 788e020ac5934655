// Receptionists click quickly. Every click counts that they can have meant, and no other one.
import messageGroups from '../local-service/records/message-groups'
import type { LocalService } from '../local-service/service'
import { storeExampleFavoritesAndReload } from '../stage/favorites'
import { connectHeadsetSlowly, QuickMouse } from '../stage/quick-mouse'
import { expect, type PageWithCallAudio, test } from './phone-fixtures'

const HOLD_TONE = 330

test.use({ build: 'release' })

type OpenDesk = (username: string, hertz: number, webPhone: object) => Promise<PageWithCallAudio>

async function openPhoneOfAnna(openDesk: OpenDesk, service: LocalService) {
  const { page } = await openDesk('anna', 500, { hasCallWaiting: false })
  // The new page must use this clock from the start. Otherwise, it couldn't clear the time-out of its first ping to the
  // PBX, and would reconnect during the test.
  await page.clock.install()
  await storeExampleFavoritesAndReload(page, service)
  const button = (name: string) => page.getByRole('button', { name, exact: true }).first()
  await expect(button('Web Phone')).toBeVisible()
  return { page, button, mouse: await QuickMouse.start(page) }
}

test('every click counts that the user can have meant', async ({ openDesk, service }) => {
  const { page, button, mouse } = await openPhoneOfAnna(openDesk, service)
  const maria = service.pbx.getExternalPhone('+12025550101', 'Maria Lopez')
  const tom = service.pbx.getExternalPhone('+12025550102', 'Tom Baker')
  void maria.call('anna')
  await mouse.click(button('Accept Call'), 600)
  await mouse.click(button('Hold Call'))
  await mouse.waitFor(() => maria.hears(HOLD_TONE))

  void tom.call('anna')
  await mouse.click(button('Hold & Accept'), 600)
  await mouse.click(button('Switch to Call'))
  await mouse.waitFor(() => tom.hears(HOLD_TONE))
  await mouse.click(button('End Call'))
  await mouse.click(button('Resume Call'))
  await mouse.waitFor(async () => maria.endSignal.aborted && !(await tom.hears(HOLD_TONE)))
  await mouse.click(button('End Call'))
  await mouse.waitFor(() => tom.endSignal.aborted)

  await connectHeadsetSlowly(page)
  void maria.call('anna')
  await mouse.click(button('Accept Call'), 600)
  await mouse.click(button('Hold Call'))
  await mouse.waitFor(() => maria.hears(HOLD_TONE))
  await mouse.click(button('End Call'))
  await mouse.waitFor(() => maria.endSignal.aborted)

  await mouse.click(button('Web Phone'))
  void maria.call('anna')
  await mouse.click(button('Accept Call'), 600)
  await mouse.click(page.getByRole('main').getByRole('button', { name: 'End Call' }))
  await mouse.waitFor(() => maria.endSignal.aborted)
  const number = page.getByRole('textbox', { name: 'Phone number to call' })
  for (const digit of ['5', '5', '0', '1']) {
    await mouse.click(page.getByRole('main').getByRole('button', { name: new RegExp(`^${digit}`) }))
  }
  await expect(number).toHaveValue('5501')

  // A colleague answers the call, so its dialog disappears.
  void maria.call('anna')
  await mouse.waitFor(() => button('Accept Call').isVisible())
  maria.hangUp()
  await mouse.waitFor(() => button('Accept Call').isHidden())
  await mouse.click(number)
  await expect(number).toBeFocused()

  await mouse.click(button('Calls'))
  await mouse.click(button('Web Phone'))
  const laboratory = service.pbx.getExternalPhone('2025550188')
  await mouse.click(button('Start call: Laboratory'))
  await mouse.waitFor(() => laboratory.hears(500))
  // The remote party has just answered, but this doesn't change the buttons.
  await mouse.click(button('End Call'), 50)
  await mouse.waitFor(() => laboratory.endSignal.aborted)
})

test('accidental clicks do not count', async ({ openDesk, service }) => {
  const { page, button, mouse } = await openPhoneOfAnna(openDesk, service)
  const main = page.getByRole('main')
  const maria = service.pbx.getExternalPhone('+12025550101', 'Maria Lopez')
  const tom = service.pbx.getExternalPhone('+12025550102', 'Tom Baker')

  // A new text moves its thread to the first place.
  await mouse.click(button('Text, 3 new'))
  const rows = main.getByRole('listitem')
  await mouse.waitFor(async () => (await rows.count()) > 2)
  const first = await rows.first().textContent()
  await page.clock.runFor(600)
  service.get(messageGroups).receiveText({ text: 'Do you have time today?', from: '+12025560006' })
  await mouse.waitFor(async () => (await rows.first().textContent()) !== first)
  await mouse.click(rows.first(), 150)
  await expect(page).toHaveURL(/messaging$/)

  // The dialog of a call appears under the pointer. When it disappears, a key is in the place of "Accept Call".
  await mouse.click(button('Web Phone'))
  const number = page.getByRole('textbox', { name: 'Phone number to call' })
  const key = main.getByRole('button', { name: /^4/ })
  const call = maria.call('anna')
  await mouse.click(button('Accept Call'), 150)
  await page.clock.runFor(600)
  await expect(page.getByRole('dialog')).toBeVisible()
  maria.hangUp()
  await mouse.waitFor(() => page.getByRole('dialog').isHidden())
  await mouse.click(key, 150)
  await page.clock.runFor(600)
  await expect(number).toHaveValue('')
  expect(await call).not.toBe(200)

  void maria.call('anna')
  await mouse.click(button('Accept Call'), 600)
  await mouse.doubleClick(main.getByRole('button', { name: 'Hold' }), 400)
  await mouse.waitFor(() => maria.hears(HOLD_TONE))
  void tom.call('anna')
  await mouse.click(button('Accept Call'), 600)
  await mouse.waitFor(() => tom.hears(500))
  await page.clock.runFor(600)
  const cards = page.getByRole('region', { name: 'Active Call' }).getByRole('listitem')
  // The remote party may hang up just after a click.
  await mouse.click(button('Favorites'))
  tom.hangUp()
  await mouse.waitFor(async () => (await cards.count()) === 1)
  await mouse.click(main.getByRole('button', { name: 'End Call' }), 400)
  void tom.call('anna')
  await mouse.click(button('Accept Call'), 600)
  await mouse.waitFor(() => tom.hears(500))
  // Browsers count two single clicks if the mouse moves by three pixels.
  await mouse.doubleClick(main.getByRole('button', { name: 'End Call' }), 400, 3)
  await mouse.waitFor(() => tom.endSignal.aborted)
  await expect(cards).toContainText([/On Hold.*Maria Lopez/])
  // After the first click, this button picks up the parked call.
  await mouse.click(main.getByRole('button', { name: 'Hold' }))
  await mouse.doubleClick(main.getByRole('button', { name: /^Park call/ }), 400)
  await mouse.waitFor(async () => (await cards.count()) === 0)
  await page.clock.runFor(600)
  await expect(cards).toHaveCount(0)

  // Impatient users click "Answer Call" again, and "Hold Call" takes its place. The dialog shows the other caller.
  await connectHeadsetSlowly(page)
  void maria.call('anna')
  await mouse.waitFor(() => button('Accept Call').isVisible())
  void tom.call('anna')
  await mouse.click(button('Answer Call'), 600)
  await mouse.click(button('Hold Call'), 150)
  await page.clock.runFor(600)
  await mouse.click(button('Hold Call'))
  await mouse.waitFor(() => tom.hears(HOLD_TONE))
  maria.hangUp()
  tom.hangUp()
  await mouse.waitFor(async () => (await cards.count()) === 0)
  await page.clock.runFor(600)

  // In the dialog, "End & Accept" for the other caller takes the place of the upper half of "Accept Call".
  void maria.call('anna')
  await mouse.waitFor(() => button('Accept Call').isVisible())
  void tom.call('anna')
  await mouse.waitFor(() => button('Answer Call').isVisible())
  await mouse.click(button('Accept Call').locator('svg'), 600)
  await mouse.waitFor(() => button('End & Accept').isVisible())
  await mouse.clickAgain(400, 12)
  await mouse.waitFor(() => maria.hears(500))
  await mouse.doubleClick(button('Reject Call'), 400, 3)
  await mouse.waitFor(async () => (await cards.count()) === 1)
  await page.clock.runFor(600)
  await expect(cards).toContainText([/Maria Lopez/])
  maria.hangUp()
  await mouse.waitFor(async () => (await cards.count()) === 0)
  await page.clock.runFor(600)

  // Here, a row of the list takes this place.
  await mouse.click(button('Calls'))
  await mouse.waitFor(async () => (await main.getByRole('row').count()) > 5)
  void maria.call('anna')
  await mouse.click(button('Accept Call'), 600)
  await mouse.waitFor(() => page.getByRole('dialog').isHidden())
  await mouse.clickAgain(200)
  await page.clock.runFor(600)
  await expect(page).toHaveURL(/calls$/)
  maria.hangUp()
  await mouse.waitFor(async () => (await cards.count()) === 0)
  await page.clock.runFor(600)

  await mouse.click(button('Voicemail, 4 new'))
  await mouse.click(rows.first())
  await mouse.doubleClick(main.getByRole('button', { name: 'Delete', exact: true }), 400)
  await expect(page.getByRole('alertdialog')).toBeVisible()
})
