import type { Page } from '@playwright/test'
import { expect, test } from './desktop-fixtures'

const applySettings = (main: Page, settings: object) =>
  main.evaluate(text => window.vantri?.popupWindow.sendCallPopSetting(text), JSON.stringify(settings))

test('the popup has the height, the corner and the page that the person chose', async ({ install }) => {
  const app = await install()
  const main = await app.page()
  await main.evaluate(() => {
    localStorage.setItem('popupSettings', '{"windowDimensions":{"width":900,"height":1000}}')
    localStorage.setItem('app-settings', '{"popup":{"position":"bottomLeft"}}')
  })
  const readPopup = async () => (await app.windows())[1]
  await applySettings(main, {})
  await expect.poll(readPopup).toMatchObject({
    url: expect.stringMatching('/popup$'),
    bounds: { x: 20, y: 260, width: 417, height: 800 },
  })

  const popup = await app.page('/popup')
  await popup.evaluate(() => window.vantri?.send('change-popup-dimensions', { width: 417, height: 20 }))
  await expect.poll(readPopup).toMatchObject({ bounds: { y: 980, height: 80 } })
  await main.evaluate(() => window.vantri?.popupWindow.setPosition('topRight'))
  await expect.poll(readPopup).toMatchObject({ bounds: { x: 1483, y: 20 } })

  // A page that is looked at isn't changed under the eyes.
  await main.evaluate(() => window.vantri?.send('show-popup-window'))
  await applySettings(main, { leanPopup: true })
  await expect.poll(readPopup).toMatchObject({ visible: true, url: expect.stringMatching('/popup$') })
  await main.evaluate(() => window.vantri?.send('hide-popup-window'))
  await expect.poll(readPopup).toMatchObject({ visible: false, url: expect.stringMatching('/popup.html$') })

  // By the keys that close a window: the next caller is shown all the same.
  const show = () => main.evaluate(() => window.vantri?.send('show-popup-window'))
  await show()
  await expect.poll(readPopup).toMatchObject({ visible: true })
  await app.closeWindow((await readPopup())?.id ?? 0)
  await expect.poll(readPopup).toMatchObject({ visible: false })
  await show()
  await expect.poll(readPopup).toMatchObject({ visible: true })

  await applySettings(main, { callPopEnabled: false })
  await expect.poll(() => app.windows()).toHaveLength(1)
})

test('what the popup asks of a call reaches the main window, and nothing that is malformed or not its to say', async ({
  install,
}) => {
  const app = await install()
  const main = await app.page()
  await main.evaluate(() => {
    const { receive } = Object(window.vantri)
    const callActions = ['popup-answer-call-with-park', 'popup-dismiss-call', 'end-all-softphone-calls']
    for (const name of [...callActions, 'open-messages']) {
      receive(name, (...values: unknown[]) => told.push(`${name} ${JSON.stringify(values)}`))
    }
  })
  await applySettings(main, {})
  const popup = await app.page('/popup')
  await app.leaveProgram()
  await popup.evaluate(() => {
    const { send, updates } = Object(window.vantri)
    send('popup-answer-call-with-park', '5901', 'a')
    send('popup-dismiss-call')
    send('popup-dismiss-call', { callUuid: 'a' })
    updates.alertRequired({ title: 'Update', body: 'Not from here' })
    send('focus-main-window', 'end-all-softphone-calls')
    send('focus-main-window', 'deep-link', 'tel:+15551234567')
    send('focus-main-window', 'open-messages', { threadId: 42 })
  })
  await expect
    .poll(() => main.evaluate(() => told))
    .toEqual(['popup-answer-call-with-park ["5901","a"]', 'open-messages [{"threadId":42}]'])
  expect([await app.windows(), await app.notifications()]).toMatchObject([[{ focused: true }, {}], []])

  await main.evaluate(() => window.vantri?.updates.alertRequired({ title: 'Update', body: 'Now' }))
  await expect.poll(app.notifications).toEqual([{ title: 'Update', body: 'Now' }])
})
