// Records of one PBX are never shown while another PBX is selected.
import type { Page } from '@playwright/test'
import contacts from '../local-service/records/contacts'
import faxes from '../local-service/records/faxes'
import messageGroups from '../local-service/records/message-groups'
import voicemails from '../local-service/records/voicemails'
import { DENTAL_PBX_ID } from '../local-service/seed'
import type { LocalService } from '../local-service/service'
import { signIn, switchPbx } from '../stage/signed-in-page'
import { expect, test } from './fixtures'

const NUMBER = '+12025550188'
/** A voicemail box that all users of the PBX may open. */
const BOX = 1022

async function openPbx(page: Page, service: LocalService, name: string, returnUrl = '/calls') {
  await page.goto(`/login?${new URLSearchParams({ returnUrl })}`)
  await signIn(page, service, 'jose')
  await page.getByRole('option', { name, exact: true }).click()
  await expect(page).toHaveTitle(new RegExp(name))
  // An open dialog hides this element from `getByRole`.
  return page.locator('main')
}

test('a record of another PBX is neither shown nor marked as read', async ({ page, service }) => {
  const voicemailId = service.get(voicemails).leave({ name: 'Sita Rai', from: NUMBER, boxId: BOX })
  const faxId = service.get(faxes).receive({ from: NUMBER })
  const threadId = service.get(messageGroups).receiveText({ text: 'Is it open today?', from: NUMBER })
  const contact = service.get(contacts).collection.all.find(({ pbx_id }) => pbx_id === DENTAL_PBX_ID)
  const main = await openPbx(page, service, 'Müller Orthodontics')
  for (const [address, text] of [
    [`/voicemails/${voicemailId}`, 'Voicemail unavailable'],
    [`/faxes/${faxId}`, 'No Fax Selected'],
    [`/messaging?threadId=${threadId}`, 'No Thread Selected'],
    [`/contacts/${contact?.id}`, 'No Contact Selected'],
  ] as const) {
    const response = page.waitForResponse(/\/(voicemails|faxes|message-threads|contacts)\/\d+\//)
    await page.goto(address)
    await response
    await expect(main).toContainText(text)
    await expect(main.getByRole('button', { name: /^(New|Resend|Call|Message)/ })).toHaveCount(0)
  }
  expect(service.requests.filter(({ path }) => path.endsWith('/mark-as-read/'))).toEqual([])
})

test('a link to a record of another PBX asks once whether to switch, and then opens the record', async ({
  context,
  page,
  service,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  const voicemailId = service.get(voicemails).leave({ name: 'Sita Rai', from: NUMBER, boxId: BOX })
  const threadId = service.get(messageGroups).receiveText({ text: 'Is it open today?', from: NUMBER })
  const main = await openPbx(page, service, 'Bright Smile Dental', `/voicemails/${voicemailId}`)
  await main.getByRole('button', { name: 'Copy Link to Clipboard' }).click()
  await expect(page.getByRole('status').filter({ hasText: 'Link Copied' })).toBeVisible()
  const link = await page.evaluate(() => navigator.clipboard.readText())
  await switchPbx(page, 'Müller Orthodontics')
  await expect(page).toHaveTitle(/Müller Orthodontics/)

  const question = page.getByRole('dialog', { name: 'Set your PBX?' })
  await page.goto(`/messaging?threadId=${threadId}&pbx_id=${DENTAL_PBX_ID}`)
  await expect(question).toContainText('Bright Smile Dental')
  await expect(page).toHaveURL(/\/messaging$/)
  await expect(main).toContainText('No Thread Selected')
  await question.getByRole('button', { name: 'Cancel' }).click()
  await page.reload()
  await expect(main).toContainText('No Thread Selected')
  await expect(question).toHaveCount(0)

  await page.goto(link)
  await question.getByRole('button', { name: 'Set PBX' }).click()
  await expect(page).toHaveTitle(/Bright Smile Dental/)
  await expect(main.getByRole('heading', { name: 'Sita Rai' })).toBeVisible()
  await page.goto(`/messaging?threadId=${threadId}&pbx_id=${DENTAL_PBX_ID}`)
  await expect(main.getByRole('region', { name: '+1 (202) 555-0188' })).toContainText('Is it open today?')
  await expect(page).toHaveURL(/\/messaging$/)
})

test('switching the PBX closes its notifications, and a late click on one offers to switch back', async ({
  page,
  service,
}) => {
  await page.addInitScript(() => {
    const shown: object[] = []
    class ShownNotification {
      static permission = 'granted'
      isClosed = false
      constructor(readonly title: string) {
        shown.push(this)
      }
      close() {
        this.isClosed = true
      }
    }
    Object.assign(window, { Notification: ShownNotification, shownNotifications: shown })
  })
  const read = (name: string) =>
    page.evaluate(
      key =>
        Reflect.get(window, 'shownNotifications').map((notification: object) =>
          Reflect.get(notification, key),
        ),
      name,
    )
  const main = await openPbx(page, service, 'Bright Smile Dental')
  await expect.poll(() => service.realtime.connections.length).toBeGreaterThan(0)
  service.get(messageGroups).receiveText({ text: 'Is it open today?', from: NUMBER })
  await expect.poll(() => read('isClosed')).toEqual([false])
  await switchPbx(page, 'Müller Orthodontics')
  await expect.poll(() => read('isClosed')).toEqual([true])

  await page.evaluate(() => Reflect.get(window, 'shownNotifications')[0].onclick())
  const question = page.getByRole('dialog', { name: 'Set your PBX?' })
  await expect(question).toContainText('Bright Smile Dental')
  await expect(main).toContainText('No Thread Selected')
  await question.getByRole('button', { name: 'Set PBX' }).click()
  await expect(main.getByRole('region', { name: '+1 (202) 555-0188' })).toContainText('Is it open today?')
})
