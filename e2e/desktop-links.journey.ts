import { expect, getMessagesFromShell, test } from './desktop-fixtures'

test('a hotkey dials the phone number on the clipboard', async ({ install }) => {
  const app = await install()
  const page = await app.page()
  const setHotkey = (keys: string) =>
    page.evaluate(accelerator => window.vantri?.hotKeys.sendSetGlobalPhoneHotkey(accelerator), keys)
  await app.reserveShortcut('Ctrl+Shift+E')
  // The first hotkey is taken by another program, and the second one is reserved for copying.
  await setHotkey('Ctrl+Shift+E')
  await setHotkey('Ctrl+C')
  await setHotkey('Ctrl+Shift+D')
  const results = ['error', 'error', 'success'].map(result => `global-copy-number-hotkey-result ${result}`)
  await expect.poll(() => getMessagesFromShell(page)).toEqual(results)

  await app.leaveProgram()
  await app.writeClipboard(' (555) 123-4567\n')
  await app.pressShortcut('Ctrl+Shift+D')
  await expect.poll(() => getMessagesFromShell(page)).toEqual([...results, 'deep-link tel:(555) 123-4567'])
  expect(await app.windows()).toMatchObject([{ focused: true }])
})

test('external links open in the system, and the page stays open', async ({ install }) => {
  const app = await install({
    page: `<!doctype html><title>Links</title>
      <a href="https://help.example/a">plain</a>
      <a href="https://help.example/b" target="_blank">new window</a>
      <a href="mailto:ann@example.org">mail</a>
      <a href="tel:+15551234567">telephone</a>
      <a href="file:///etc/passwd" target="_blank">file</a>`,
  })
  const page = await app.page()
  const address = page.url()
  for (const link of await page.getByRole('link').all()) await link.click()
  await page.evaluate(() => window.vantri?.send('open-external-url', 'file:///etc/passwd'))
  await page.evaluate(() => window.vantri?.send('open-external-url', 'search-ms:query=a'))
  await page.evaluate(() => window.vantri?.send('open-external-url', 'practice://patient/7'))
  await expect
    .poll(() => app.openedExternally)
    .toEqual([
      'https://help.example/a',
      'https://help.example/b',
      'mailto:ann@example.org',
      'tel:+15551234567',
      'practice://patient/7',
    ])
  expect([page.url(), (await app.windows()).length]).toEqual([address, 1])
})

test('a page may use the microphone if the system allows it, and has no other permissions', async ({
  install,
}) => {
  const app = await install()
  const page = await app.page()
  const readPermissions = () =>
    page.evaluate(async () => {
      const names = ['microphone', 'geolocation', 'notifications'] as const
      const statuses = await Promise.all(names.map(name => navigator.permissions.query({ name })))
      return statuses.map(({ state }) => state)
    })
  await expect.poll(readPermissions).toEqual(['granted', 'denied', 'denied'])
  await app.setMicrophoneAccess('denied')
  await expect.poll(readPermissions).toEqual(['denied', 'denied', 'denied'])
  // Undecided access counts as granted. The phone would otherwise report an error before the user is asked.
  await app.setMicrophoneAccess('not-determined')
  await expect.poll(readPermissions).toEqual(['granted', 'denied', 'denied'])
  expect(await page.evaluate(() => Notification.permission)).toBe('denied')
})
