import messageGroups from '../local-service/records/message-groups'
import messageThreads from '../local-service/records/message-threads'
import { RECEPTION_GROUP_ID } from '../local-service/records/texts/groups'
import { signIn, switchPbx } from '../stage/signed-in-page'
import { expect, test } from './desktop-fixtures'

test('new texts are listed in the popup while the app is in the background, and open their thread', async ({
  install,
  service,
}) => {
  const app = await install({ page: 'built' })
  const main = await app.page()
  await signIn(main, service, 'anna')
  await expect(main.getByRole('button', { name: 'Text, 3 new' })).toBeVisible()
  const popup = await app.page('/popup')
  await app.leaveProgram()

  const { receiveText } = service.get(messageGroups)
  receiveText({ text: 'Is it open?', from: '+12025560003' })
  await expect(popup.getByRole('listitem')).toHaveCount(1)
  receiveText({ text: 'Hello?', from: '+12025560003' })
  await expect(popup.getByRole('listitem')).toHaveCount(2)
  // A text also appears if fetching its thread fails at first.
  service.faults.respondWith(503, { route: 'GET /message-threads/{id}/' })
  receiveText({ text: 'A question', from: '+12025560005' })
  await expect(popup.getByRole('listitem')).toHaveCount(3)
  await expect(popup.getByText('Is it open?')).toHaveCSS('filter', 'blur(3px)')

  // The second click must not open the next text, whose buttons appear in the same place.
  await popup.getByRole('button', { name: 'Open Message' }).dblclick({ delay: 100 })
  await expect(main.getByRole('heading', { name: 'Omar Haddad' })).toBeVisible()
  await expect(popup.getByRole('listitem')).toHaveCount(1)
  await expect(main.getByRole('button', { name: 'Text, 4 new' })).toBeVisible()

  await app.leaveProgram()
  await popup.getByRole('button', { name: 'Dismiss' }).last().click()
  await expect(popup.getByRole('listitem')).toHaveCount(0)
  // The thread of this text is open, but the user doesn't look at it.
  receiveText({ text: 'Good morning', from: '+12025560003' })
  await expect(popup.getByRole('listitem')).toHaveText([/Good morning/])
  // Dismissing a text doesn't mark it as read.
  await expect(main.getByRole('button', { name: 'Text, 5 new' })).toBeVisible()

  // The user opens the text of another patient in the popup. The new text in the open thread stays unread.
  receiveText({ text: 'We are late', from: '+12025560006' })
  await popup.getByRole('button', { name: /Grace Báez/ }).click()
  const grace = service.get(messageThreads).collection.all.find(({ name }) => name === 'Grace Báez')
  const firstRead = main.waitForRequest(/mark-as-read/)
  await popup.getByRole('button', { name: 'Open Message' }).click()
  expect((await firstRead).url()).toContain(`/message-threads/${grace?.id}/`)
  await expect(main.getByRole('button', { name: 'Text, 5 new' })).toBeVisible()
  await expect(popup.getByRole('listitem')).toHaveText([/Good morning/])

  // Reading a text in the main window removes it from the popup.
  await main.getByRole('main').getByRole('button', { name: 'Omar Haddad', exact: true }).click()
  await expect(main.getByRole('button', { name: 'Text, 4 new' })).toBeVisible()
  await expect(popup.getByRole('listitem')).toHaveCount(0)
})

test('a minimized window shows all new texts in badge and popup, and reads only the open thread when it returns', async ({
  install,
  service,
}) => {
  const app = await install({ page: 'built' })
  const main = await app.page()
  await signIn(main, service, 'anna')
  const badge = (unread: number) => main.getByRole('button', { name: `Text, ${unread} new` })
  await badge(3).click()
  await main.getByRole('main').getByRole('button', { name: 'Omar Haddad', exact: true }).click()
  await expect(main.getByRole('heading', { name: 'Omar Haddad' })).toBeVisible()
  const popup = await app.page('/popup')
  await app.clickMenuItem('Window', 'Minimize')
  await expect.poll(() => main.evaluate(() => document.visibilityState)).toBe('hidden')

  service.faults.respondWith(503, { route: 'GET /message-threads/{id}/' })
  for (const from of ['+12025560003', '+12025560005', '+12025560006']) {
    service.get(messageGroups).receiveText({ text: 'Is it open?', from })
  }
  await expect(popup.getByRole('listitem')).toHaveCount(3)
  await expect(badge(6)).toBeVisible()
  await popup.evaluate(() => window.vantri?.send('focus-main-window'))
  await expect(badge(5)).toBeVisible()
  await expect(popup.getByRole('listitem')).toHaveCount(2)
})

test('a text whose thread loads slowly does not reach the popup after a switch of the PBX', async ({
  install,
  service,
}) => {
  const app = await install({ page: 'built' })
  const main = await app.page()
  await signIn(main, service, 'jose')
  await main.getByRole('option', { name: 'Bright Smile Dental', exact: true }).click()
  await expect.poll(() => service.realtime.connections.length).toBeGreaterThan(0)
  const popup = await app.page('/popup')

  const { receiveText } = service.get(messageGroups)
  const address = /\/message-threads\/\d+\//
  let release = () => {}
  const released = new Promise<void>(resolve => {
    release = resolve
  })
  await main.route(address, route => released.then(() => route.continue()), { times: 1 })
  const requested = main.waitForRequest(address)
  receiveText({ text: 'Is it open?', from: '+12025560003' })
  const request = await requested
  await switchPbx(main, 'Müller Orthodontics')
  await expect(main).toHaveTitle(/Müller Orthodontics/)
  release()
  await (await request.response())?.finished()

  receiveText({ text: 'Good morning', from: '+12025560006', groupId: RECEPTION_GROUP_ID })
  await expect(popup.getByRole('listitem')).toHaveText([/Good morning/])
})
