import type { Page } from '@playwright/test'
import type { LocalService } from '../local-service/service'
import { expect, PageWithCallAudio, test } from './phone-fixtures'

const HOLD_TONE = 330

test.use({ build: 'release' })

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })

/** Opens another tab for the same user, and waits until its phone is ready. */
async function openOtherTab({ page }: PageWithCallAudio, service: LocalService): Promise<PageWithCallAudio> {
  const requestCount = service.pbx.requests.length
  const otherPage = await page.context().newPage()
  await otherPage.goto(`${service.webUrl}/calls`)
  // The first tab keeps sending other requests, so only a registration proves that the new one is ready.
  const isRegistered = () =>
    service.pbx.requests
      .slice(requestCount)
      .some(
        ({ method, headers }) => method === 'REGISTER' && headers.some(([name]) => name === 'Authorization'),
      )
  await expect.poll(isRegistered, { timeout: 30_000 }).toBe(true)
  return new PageWithCallAudio(otherPage)
}

async function isWaitingForOtherTab(): Promise<boolean> {
  const { pending = [] } = await navigator.locks.query()
  return pending.some(({ name }) => name?.startsWith('vantri-call'))
}

test('during a call, other tabs cannot switch the PBX, and ask before they log out', async ({
  openDesk,
  service,
}) => {
  const caller = service.pbx.getExternalPhone('+12025550101', 'Maria Lopez')
  const anna = await openDesk('anna', 500)
  const { page } = anna
  const dialogTypes: string[] = []
  page.on('dialog', dialog => {
    dialogTypes.push(dialog.type())
    void dialog.accept()
  })
  service.accounts.find('anna').pbx_ids.push(8)
  const { page: otherPage } = await openOtherTab(anna, service)
  void caller.call('anna')
  await button(page, 'Accept Call').click()
  await expect(button(page, 'Hold Call')).toBeVisible()

  const trySwitchPbx = async () => {
    await button(otherPage, /^Switch PBX/).click()
    await otherPage.getByRole('option', { name: 'Müller Orthodontics' }).click()
  }
  const logOut = async () => {
    await button(otherPage, /^Anna Peeters$/).click()
    await otherPage.getByRole('menuitem', { name: 'Log Out' }).click()
  }
  await trySwitchPbx()
  await otherPage.getByRole('dialog').getByRole('button', { name: 'Dismiss' }).click()
  await logOut()
  await otherPage.getByRole('alertdialog').getByRole('button', { name: 'Cancel' }).click()
  await expect(button(page, 'End Call')).toBeVisible()
  await logOut()
  await otherPage.getByRole('alertdialog').getByRole('button', { name: 'Log Out' }).click()
  await expect(page).toHaveURL(/\/login/)
  await expect(otherPage).toHaveURL(/\/login/)
  expect(caller.endSignal.aborted).toBe(true)
  // The browser showed no confirmation of its own.
  expect(dialogTypes).toEqual([])
})

test('a user talks to one caller at a time across all tabs', async ({ openDesk, service }) => {
  const [customer, supplier] = [
    service.pbx.getExternalPhone('5550101001'),
    service.pbx.getExternalPhone('5550101002'),
  ]
  customer.speak(600)
  supplier.speak(700)
  const anna = await openDesk('anna', 500, { hasCallWaiting: false })
  const otherTab = await openOtherTab(anna, service)
  void customer.call('anna')
  await button(anna.page, 'Accept Call').click()
  await anna.expectToHear(600)
  await expect(button(otherTab.page, 'Accept Call')).toHaveCount(0)

  // The second caller hangs up while the first one is being put on hold.
  void supplier.call('anna')
  await expect(button(otherTab.page, 'Accept Call')).toBeVisible()
  const resumeConnections = service.pbx.pauseConnections()
  await button(otherTab.page, 'Accept Call').click()
  await expect.poll(() => otherTab.page.evaluate(isWaitingForOtherTab)).toBe(true)
  supplier.hangUp()
  resumeConnections()
  await expect(button(otherTab.page, 'Accept Call')).toHaveCount(0)
  await expect.poll(() => customer.hears(HOLD_TONE)).toBe(false)
  await anna.expectToHear(600)

  void supplier.call('anna')
  await button(otherTab.page, 'Accept Call').click()
  await otherTab.expectToHear(700)
  await expect.poll(() => customer.hears(HOLD_TONE)).toBe(true)
  await anna.expectSilence(600)
  supplier.hangUp()
  customer.hangUp()

  void supplier.call('anna')
  await expect(button(anna.page, 'Reject Call')).toBeVisible()
  await button(otherTab.page, 'Reject Call').click()
  await expect(button(anna.page, 'Reject Call')).toHaveCount(0)
})

test('a user who wants no second call is busy in every tab', async ({ openDesk, service }) => {
  const [customer, supplier] = [
    service.pbx.getExternalPhone('5550101001'),
    service.pbx.getExternalPhone('5550101002'),
  ]
  const anna = await openDesk('anna', 500)
  await openOtherTab(anna, service)
  void customer.call('anna')
  await button(anna.page, 'Accept Call').click()
  await expect(button(anna.page, 'Hold Call')).toBeVisible()
  expect(await supplier.call('anna')).toBe(486)
})
