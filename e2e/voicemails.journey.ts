import voicemails from '../local-service/records/voicemails'
import { openSignedIn, signIn, switchPbx } from '../stage/signed-in-page'
import { expect, test } from './fixtures'

const MANAGEMENT = 1021
const SHARED = 1022

test('a link opens a voicemail at its timestamp, and moving it to another box marks it as unread', async ({
  context,
  service,
}) => {
  const { leave, collection } = service.get(voicemails)
  leave({ name: 'Omar Haddad' })
  const id = leave({ name: 'Sita Rai', seconds: 120 })
  const page = await openSignedIn(context, service, 'anna')
  const main = page.getByRole('main')
  const badge = page.getByRole('navigation').getByRole('button', { name: /^Voicemail/ })
  await expect(badge).toHaveAccessibleName('Voicemail, 6 new')

  await page.goto(`/voicemails/${id}?t=90500`)
  await expect(main.getByRole('heading', { name: 'Sita Rai' })).toBeVisible()
  await expect(badge).toHaveAccessibleName('Voicemail, 5 new')
  const clock = main.getByText(/^1:3\d$/).first()
  await expect(clock).toHaveText('1:30')
  await main.getByRole('button', { name: 'Play', exact: true }).click()
  await expect(clock).toHaveText('1:31')

  await main.getByRole('button', { name: 'Move', exact: true }).press('Enter')
  const dialog = page.getByRole('dialog', { name: 'Move Voicemail' })
  await dialog.getByRole('combobox').press('Enter')
  await page.keyboard.type('manag')
  await page.keyboard.press('Enter')
  const move = dialog.getByRole('button', { name: 'Move Voicemail' })
  service.faults.respondWith(500, { route: 'PUT /voicemails/{id}/move-to-extension/' })
  await move.press('Enter')
  await expect(page.getByRole('status').filter({ hasText: 'An error occurred while moving' })).toBeVisible()
  await move.press('Enter')
  await expect(
    page.getByRole('status').filter({ hasText: 'Voicemail successfully moved and marked as unread' }),
  ).toBeVisible()
  await expect(page).toHaveURL(/\/voicemails$/)
  await expect(main).toContainText('No Voicemail Selected')
  await expect(main.getByRole('link', { name: 'Omar Haddad' })).toBeFocused()
  await expect(main.getByRole('link', { name: 'Sita Rai' })).toHaveCount(0)
  await page.goto(`/voicemails/${id}`)
  await expect(main).toContainText("You don't have permission to access this voicemail box")
  expect(collection.all.find(entry => entry.id === id)).toMatchObject({
    extension_id: MANAGEMENT,
    read_at: null,
  })
})

test('a voicemail is marked as read when opened, can be marked as unread, and is deleted by keyboard', async ({
  context,
  service,
}) => {
  const { leave, collection } = service.get(voicemails)
  const otherVoicemail = leave({ name: 'Omar Haddad' })
  const id = leave({ name: 'Sita Rai' })
  const page = await openSignedIn(context, service, 'anna', '/voicemails')
  const main = page.getByRole('main')
  const badge = page.getByRole('navigation').getByRole('button', { name: /^Voicemail/ })
  const rows = main.getByRole('listitem').getByRole('link')
  await main.getByRole('button', { name: 'Unread', exact: true }).click()
  await expect(rows).toHaveCount(6)
  await rows.first().press('Enter')
  await expect(badge).toHaveAccessibleName('Voicemail, 5 new')
  // The opened voicemail stays in the list, so that no row moves while the user works.
  await expect(rows).toHaveCount(6)
  await expect(main.getByRole('heading', { name: 'Sita Rai' })).toBeFocused()
  // Selecting the filter again loads the voicemails that are unread now.
  const reselectFilter = async () => {
    await main.getByRole('button', { name: 'All', exact: true }).click()
    await main.getByRole('button', { name: 'Unread', exact: true }).click()
  }
  await reselectFilter()
  await expect(rows).toHaveCount(5)
  await main.getByRole('button', { name: 'Mark as unread' }).press('Enter')
  await expect(badge).toHaveAccessibleName('Voicemail, 6 new')
  await reselectFilter()
  await expect(rows).toHaveCount(6)
  await expect(page.locator('[aria-live="polite"]').first()).toContainText('Marked as unread')

  const remove = main.getByRole('button', { name: 'Delete', exact: true })
  const confirm = page.getByRole('alertdialog').getByRole('button', { name: 'Delete' })
  service.faults.respondWith(403, { route: 'DELETE /voicemails/{id}/' })
  await remove.press('Enter')
  await confirm.click()
  await expect(page.getByRole('status').filter({ hasText: 'Something went wrong' })).toBeVisible()
  await expect(confirm).toBeHidden()
  await expect(rows.first()).toHaveText('Sita Rai')
  await rows.first().press('Enter')
  await remove.press('Enter')
  await confirm.click()
  await expect(rows.first()).toHaveText('Omar Haddad')
  await expect(rows.first()).toBeFocused()
  await page.goBack()
  await expect(page).toHaveURL(new RegExp(`/voicemails/${id}$`))
  await expect(main).toContainText('Voicemail deleted')

  // Selecting a voicemail that a colleague has deleted removes it from the list. The list may reload at any time, so the
  // voicemail is only deleted once it is selected.
  await page.route(`**/voicemails/${otherVoicemail}/`, route => {
    Object.assign(collection.all.find(entry => entry.id === otherVoicemail) ?? {}, { is_deleted: true })
    return route.continue()
  })
  await rows.filter({ hasText: 'Omar Haddad' }).click()
  await expect(rows.filter({ hasText: 'Omar Haddad' })).toHaveCount(0)
  await expect(main).toContainText('Voicemail deleted')
})

test('switching the PBX closes an open voicemail, and going back does not reopen it', async ({
  page,
  service,
}) => {
  const { leave } = service.get(voicemails)
  leave({ name: 'Omar Haddad', boxId: SHARED + 1 })
  const id = leave({ name: 'Sita Rai', boxId: SHARED })
  await page.goto(`/login?returnUrl=${encodeURIComponent('/voicemails')}`)
  await signIn(page, service, 'jose')
  await page.getByRole('option', { name: 'Bright Smile Dental', exact: true }).click()
  const main = page.getByRole('main')
  await expect(main.getByRole('link', { name: 'Omar Haddad' })).toBeVisible()
  await main.getByRole('combobox', { name: 'Voicemail box' }).click()
  await page.getByRole('option', { name: /^Treatment room 1\b/ }).click()
  await expect(main.getByRole('link', { name: 'Omar Haddad' })).toHaveCount(0)
  await main.getByRole('link', { name: 'Sita Rai' }).click()
  await expect(main.getByRole('heading', { name: 'Sita Rai' })).toBeVisible()
  await switchPbx(page, 'Müller Orthodontics')
  await expect(page).toHaveTitle(/Müller Orthodontics/)
  await expect(main).toContainText('No Voicemail Selected')
  await page.goBack()
  await expect(page).toHaveURL(/\/voicemails$/)
  await expect(main).toContainText('No Voicemail Selected')
  await expect(main.getByRole('link', { name: 'Sita Rai' })).toHaveCount(0)

  // A link that names the PBX offers to switch, and then opens the voicemail.
  await page.goto(`/voicemails/${id}?pbx_id=7`)
  await page.getByRole('button', { name: 'Set PBX' }).click()
  await expect(page).toHaveTitle(/Bright Smile Dental/)
  await expect(main.getByRole('heading', { name: 'Sita Rai' })).toBeVisible()
})

test('a caller who was blocked from a voicemail can be unblocked from the text thread', async ({
  context,
  service,
}) => {
  const id = service.get(voicemails).leave({ name: 'Omar Haddad', from: '+12025560003' })
  const page = await openSignedIn(context, service, 'anna', `/voicemails/${id}`)
  const main = page.getByRole('main')
  const block = main.getByRole('button', { name: 'Block number' })
  const unblock = main.getByRole('button', { name: 'Unblock number' })
  await block.click()
  await page.getByRole('button', { name: 'Block Number', exact: true }).click()
  await expect(unblock).toBeVisible()
  await page.goto('/messaging')
  await main.getByRole('button', { name: 'Omar Haddad', exact: true }).click()
  await unblock.click()
  await expect(block).toBeVisible()
  await page.goto(`/voicemails/${id}`)
  await expect(block).toBeVisible()
})
