// Covers quitting, restarting and reloading the desktop app.
import type { PhoneCall } from '../bridge/calls'
import type { DesktopApp } from '../desktop-stand-in/desktop-app'
import { MAC_MACHINE, WINDOWS_MACHINE } from '../stage/installed-app'
import { expect, getMessagesFromShell, listCalls, runAndWaitForRestart, test } from './desktop-fixtures'

const startSecond = (app: DesktopApp, ...args: string[]) =>
  app.fire('second-instance', ['vantri', '--flag', ...args], '/')

test('launching the app while it quits starts it again, with the link of that launch', async ({
  install,
}) => {
  const app = await install({ args: ['tel:+15550000000'] })
  expect(await getMessagesFromShell(await app.page())).toEqual(['launched with tel:+15550000000'])
  const withLink = await runAndWaitForRestart(app, async () => {
    await app.quit()
    await startSecond(app, 'tel:+15551234567')
    // The user also clicks the icon of the app.
    await startSecond(app)
  })
  await expect.poll(() => getMessagesFromShell(withLink)).toEqual(['launched with tel:+15551234567'])

  const withoutLink = await runAndWaitForRestart(app, async () => {
    await app.quit()
    await startSecond(app)
  })
  await withoutLink.evaluate(() => window.vantri?.invoke('get-partner-id'))
  expect(await getMessagesFromShell(withoutLink)).toEqual([])
  await app.quit()
  expect(await app.ended).toBe(0)
})

test('a link that macOS passes to the app while it quits is opened after the restart', async ({
  install,
}) => {
  const app = await install({ machine: MAC_MACHINE })
  const next = await runAndWaitForRestart(app, async () => {
    await app.quit()
    await app.fire('open-url', 'tel:+15551234567')
  })
  await expect.poll(() => getMessagesFromShell(next)).toEqual(['launched with tel:+15551234567'])
})

test('a restart does not open the link that started the app again', async ({ install }) => {
  const app = await install({ machine: WINDOWS_MACHINE, args: ['tel:+15551234567?autoDial=1'] })
  const page = await app.page()
  await expect.poll(() => getMessagesFromShell(page)).toEqual(['launched with tel:+15551234567?autoDial=1'])
  const next = await runAndWaitForRestart(app, () =>
    page.evaluate(() => window.vantri?.channels.restartApp()).catch(() => undefined),
  )
  await next.evaluate(() => window.vantri?.invoke('get-partner-id'))
  expect(await getMessagesFromShell(next)).toEqual([])
})

const call: PhoneCall = {
  callUuid: '5f0c1c1e-0000-4000-8000-000000000001',
  status: 'CONNECTED',
  number: '+15551234567',
  name: 'Ann Lee',
  startTime: new Date(0),
  isOnHold: false,
  isMuted: false,
  callSource: 'softphone',
  direction: 'inbound',
}

test('reloading asks for confirmation once if it would lose unsaved changes or a call', async ({
  install,
}) => {
  const app = await install({
    page: `<!doctype html><title>Form</title><input aria-label="Name"><script>
      addEventListener('beforeunload', event => event.preventDefault())
    </script>`,
  })
  const page = await app.page()
  const name = page.getByLabel('Name')
  const reload = () => app.clickMenuItem('View', 'Reload')
  await name.fill('Ann')
  await reload()
  const question = await app.nextBox()
  expect(question).toMatchObject({ title: 'Unsaved Changes', buttons: ['Cancel', 'Leave Anyway'] })
  question.clickButton('Cancel')
  await expect(name).toHaveValue('Ann')

  await reload()
  const second = await app.nextBox()
  second.clickButton('Leave Anyway')
  await expect(name).toHaveValue('')

  await name.fill('Bob')
  await listCalls(page, call)
  await reload()
  const questionAboutCall = await app.nextBox()
  expect(questionAboutCall.title).toBe('Active Call in Progress')
  questionAboutCall.clickButton('Reload Anyway')
  await expect(name).toHaveValue('')
})

test('quitting and restarting ask for confirmation if that would lose unsaved changes', async ({
  install,
}) => {
  const app = await install()
  const page = await app.page()
  await page.evaluate(async () => {
    const { setValue, getValue } = Object(window.vantri).sharedVariables
    setValue('HasUnsavedWork', true)
    // The shell handles the messages of a page in order.
    await getValue('HasUnsavedWork')
  })
  const restart = page.evaluate(() => window.vantri?.channels.restartApp())
  const firstQuestion = await app.nextBox()
  expect(firstQuestion.title).toBe('Unsaved Changes')
  firstQuestion.clickButton('Cancel')
  await restart
  await app.quit()
  const secondQuestion = await app.nextBox()
  secondQuestion.clickButton('Cancel')
  // Windows is shutting down. The app delays this and asks the user.
  expect(await app.fireOnWindow(1, 'query-session-end')).toBe(false)
  const questionAtShutdown = await app.nextBox()
  questionAtShutdown.clickButton('Cancel')
  expect(await getMessagesFromShell(page)).toEqual([])

  await app.quit()
  const lastQuestion = await app.nextBox()
  lastQuestion.clickButton('Leave Anyway')
  expect(await app.ended).toBe(0)
})
