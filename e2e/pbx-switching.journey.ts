import type { Page } from '@playwright/test'
import voicemails from '../local-service/records/voicemails'
import { DENTAL_PBX_ID, HOTEL_PBX_ID, ORTHODONTICS_PBX_ID } from '../local-service/seed'
import type { LocalService } from '../local-service/service'
import { signIn, switchPbx } from '../stage/signed-in-page'
import { expect, test } from './fixtures'

/** Signs in and selects this PBX. The page has finished loading once its heading has the focus. */
async function openPbx(page: Page, service: LocalService, username: string, name: string): Promise<void> {
  await page.goto('/login')
  await signIn(page, service, username)
  await page.getByRole('option', { name, exact: true }).click()
  await expect(page.getByRole('heading', { name: 'Calls' })).toBeFocused()
}

test('another PBX is chosen by keyboard alone, and no data of the previous one remains', async ({
  page,
  service,
}) => {
  await openPbx(page, service, 'jose', 'Bright Smile Dental')
  await expect(page).toHaveTitle(/Bright Smile Dental/)

  const switcher = page.getByRole('banner').getByRole('button', { name: /^Switch PBX/ })
  await switcher.press('Enter')
  const current = page.getByRole('option', { name: 'Bright Smile Dental' })
  await expect(current).toBeFocused()
  await expect(current).toHaveAttribute('aria-current', 'true')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  const question = page.getByRole('dialog', { name: 'Change Your Current PBX' })
  await expect(question).toContainText('voicemails from Bright Smile Dental will not be available')
  await page.keyboard.press('Escape')
  await expect(switcher).toBeFocused()
  await expect(question).toHaveCount(0)

  await page.keyboard.press('Enter')
  await page.getByRole('option', { name: 'Müller Orthodontics' }).click()
  await question.getByRole('button', { name: 'Ok', exact: true }).press('Enter')
  await expect(page.getByRole('status').filter({ hasText: 'PBX changed to:' })).toContainText(
    'Müller Orthodontics',
  )
  await expect(switcher).toBeFocused()
  await expect(page).toHaveTitle(/Müller Orthodontics/)
  await expect(page.locator('body')).not.toContainText('Bright Smile')
})

test('one of 3,000 PBXs is found from the account menu, and the confirmation can be turned off', async ({
  page,
  service,
}) => {
  await openPbx(page, service, 'thousands', 'Riverside Dental 1')
  const account = page.getByRole('button', { name: 'Theo Sands' })
  const dialog = page.getByRole('dialog', { name: 'Switch PBX' })
  const switchTo = async (name: string) => {
    await account.press('Enter')
    await page.keyboard.type('sw')
    await page.keyboard.press('Enter')
    await expect(dialog.getByRole('combobox', { name: 'Search PBXs' })).toBeFocused()
    await page.keyboard.type(name)
    await expect(dialog.getByRole('option')).toHaveCount(1)
    await page.keyboard.press('ArrowDown')
    await page.keyboard.press('Enter')
  }
  await switchTo('Smith & Sons #2')
  await page.getByRole('checkbox', { name: "Don't ask again" }).check()
  await page.getByRole('button', { name: 'Ok', exact: true }).click()
  await expect(page).toHaveTitle(/Smith & Sons #2/)
  await expect(account).toBeFocused()

  await switchTo('Riverside Dental 2999')
  await expect(page).toHaveTitle(/Riverside Dental 2999/)
  await expect(account).toBeFocused()
})

/** Delays one tab's next request for this PBX. Returns a promise of the request, and a function that releases it. */
async function holdPbx(tab: Page, pbxId: number) {
  const address = `**/app/v1/pbxes/${pbxId}/`
  let release = () => {}
  const released = new Promise<void>(resolve => {
    release = resolve
  })
  await tab.route(address, route => released.then(() => route.continue()).catch(() => {}), { times: 1 })
  const requested = tab.waitForRequest(address)
  return {
    requested,
    release: async () => {
      release()
      // On a busy machine the page may have aborted the request.
      await (await (await requested).response())?.finished()
    },
  }
}

test('a voicemail that is opened while another PBX is loading closes after the switch', async ({
  page,
  service,
}) => {
  service.get(voicemails).leave({ name: 'Sita Rai', from: '+12025550188', boxId: 1022 })
  await openPbx(page, service, 'jose', 'Bright Smile Dental')
  await page
    .getByRole('navigation')
    .getByRole('button', { name: /^Voicemail/ })
    .click()
  const load = await holdPbx(page, ORTHODONTICS_PBX_ID)
  await switchPbx(page, 'Müller Orthodontics')
  await load.requested
  await page
    .getByRole('listitem')
    .getByRole('link', { name: /Sita Rai/ })
    .click()
  await expect(page.getByRole('heading', { name: 'Sita Rai' })).toBeVisible()

  await load.release()
  await expect(page).toHaveTitle(/Müller Orthodontics/)
  await expect(page.getByRole('main')).toContainText('No Voicemail Selected')
})

test('the latest choice of a PBX wins in all tabs, even if an earlier one finishes loading later', async ({
  page,
  service,
}) => {
  service.accounts.find('jose').pbx_ids.push(HOTEL_PBX_ID)
  await openPbx(page, service, 'jose', 'Bright Smile Dental')
  const otherTab = await page.context().newPage()
  const expectPbx = async (name: string) => {
    for (const tab of [page, otherTab]) await expect(tab).toHaveTitle(new RegExp(name))
  }

  // A new tab loads the PBX of its session while the other tab switches.
  const reload = await holdPbx(otherTab, DENTAL_PBX_ID)
  await otherTab.goto('/calls')
  await reload.requested
  await switchPbx(page, 'Müller Orthodontics')
  await expectPbx('Müller Orthodontics')
  await reload.release()
  await page.reload()
  await expectPbx('Müller Orthodontics')

  // Both tabs choose a PBX, and the first choice finishes loading last.
  const earlierSwitch = await holdPbx(otherTab, DENTAL_PBX_ID)
  await switchPbx(otherTab, 'Bright Smile Dental')
  await earlierSwitch.requested
  await switchPbx(page, 'Hotel Seeblick')
  await expectPbx('Hotel Seeblick')
  await earlierSwitch.release()
  await page.reload()
  await expectPbx('Hotel Seeblick')
})
