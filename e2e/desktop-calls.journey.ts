import type { Page } from '@playwright/test'
import type { PhoneCall } from '../bridge/calls'
import type { DesktopApp } from '../desktop-stand-in/desktop-app'
import { MAC_MACHINE, WINDOWS_MACHINE } from '../stage/installed-app'
import { expect, listCalls, test } from './desktop-fixtures'

const ringing: PhoneCall = {
  callUuid: '5f0c1c1e-0000-4000-8000-000000000001',
  status: 'RINGING',
  number: '+15551234567',
  name: 'Ann Lee',
  startTime: new Date(0),
  isOnHold: false,
  isMuted: false,
  callSource: 'softphone',
  direction: 'inbound',
}

/** Turns the popup on, as the main page does after signing in. */
async function openPopup(app: DesktopApp, main: Page): Promise<Page> {
  await main.evaluate(() => window.vantri?.popupWindow.sendCallPopSetting('{}'))
  return app.page('/popup')
}

test('an incoming call shows the popup on the display with the pointer, without taking the focus', async ({
  install,
}) => {
  const app = await install()
  const main = await app.page()
  await openPopup(app, main)
  const readPopup = async () => (await app.windows())[1]
  expect(await readPopup()).toMatchObject({ visible: false, alwaysOnTop: true })

  await app.setDisplays([
    { bounds: { x: 0, y: 0, width: 1920, height: 1080 } },
    {
      bounds: { x: 1920, y: 0, width: 1600, height: 940 },
      workArea: { x: 1920, y: 40, width: 1600, height: 900 },
    },
  ])
  await app.movePointer({ x: 2500, y: 500 })
  await app.leaveProgram()
  await listCalls(main, ringing)
  await expect.poll(readPopup).toMatchObject({ visible: true, focused: false, bounds: { width: 417 } })
  const { bounds } = (await readPopup()) ?? {}
  expect([bounds?.x, bounds?.y]).toEqual([1920 + 1600 - 417 - 20, 40 + 20])

  await app.movePointer({ x: 500, y: 500 })
  await app.moveWindow(1, { x: 10, y: 10 })
  await expect.poll(readPopup).toMatchObject({ bounds: { x: 1920 - 417 - 20, y: 20 } })

  const endedAt = Date.now()
  await listCalls(main, { ...ringing, status: 'ENDED' })
  await expect.poll(readPopup).toMatchObject({ visible: false })
  // A late click on the call must not reach the program behind the popup.
  expect(Date.now() - endedAt).toBeGreaterThanOrEqual(500)
  expect(await app.windows()).toMatchObject([{ focused: false }, { focused: false }])
})

for (const machine of [MAC_MACHINE, WINDOWS_MACHINE]) {
  test(`an incoming call leaves the program in use in front (${machine.platform})`, async ({ install }) => {
    const app = await install({ machine })
    const main = await app.page()
    await app.leaveProgram()
    await openPopup(app, main)
    const readPopup = async () => (await app.windows())[1]
    for (const calls of [[ringing], []]) {
      await listCalls(main, ...calls)
      await expect.poll(readPopup).toMatchObject({ visible: calls.length > 0 })
      expect(await app.foregroundProgram()).toBe('selected')
    }
  })
}

test('all windows share one list of calls, and are notified only when it changes', async ({ install }) => {
  const app = await install()
  const main = await app.page()
  const popup = await openPopup(app, main)
  for (const page of [main, popup]) {
    await page.evaluate(() => {
      window.vantri?.sharedVariables.subscribe('CallList', calls =>
        receivedMessages.push(`calls: ${calls.length}`),
      )
    })
  }
  await listCalls(main, ringing)
  await listCalls(main, ringing)
  await listCalls(popup, ringing, { ...ringing, callUuid: 'b' })
  for (const page of [main, popup]) {
    await expect.poll(() => page.evaluate(() => receivedMessages)).toEqual(['calls: 1', 'calls: 2'])
  }
  const read = () => window.vantri?.sharedVariables.getValue('CallList')
  expect(await popup.evaluate(read)).toMatchObject([ringing, { callUuid: 'b' }])
})

test('quitting during a call asks for confirmation, and lets the pages hang up first', async ({
  install,
}) => {
  const app = await install()
  const main = await app.page()
  await listCalls(main, { ...ringing, status: 'CONNECTED' })
  await app.quit()
  const question = await app.nextBox()
  expect(question).toMatchObject({
    message: 'You have an active call in progress',
    buttons: ['Cancel', 'Close Anyway'],
  })
  question.clickButton('Cancel')
  expect(await app.windows()).toHaveLength(1)

  // Reloading the page would end the call.
  await app.clickMenuItem('View', 'Reload')
  const questionAtReload = await app.nextBox()
  expect(questionAtReload.buttons).toEqual(['Cancel', 'Reload Anyway'])
  questionAtReload.clickButton('Cancel')

  // Windows is shutting down. The app delays this and asks the user.
  expect(await app.fireOnWindow(1, 'query-session-end')).toBe(false)
  const questionAtShutdown = await app.nextBox()
  questionAtShutdown.clickButton('Cancel')

  // The listener must be registered before the window closes.
  const listener = await main.evaluateHandle(() => ({
    hungUp: new Promise<string>(resolve =>
      window.vantri?.receive('end-all-softphone-calls', () => resolve('hang-up requested')),
    ),
  }))
  const hungUp = listener.evaluate(({ hungUp }) => hungUp)
  // Closing the main window also quits the app.
  await app.closeWindow(1)
  const secondQuestion = await app.nextBox()
  secondQuestion.clickButton('Close Anyway')
  expect(await hungUp).toBe('hang-up requested')
  expect(await app.ended).toBe(0)
})
