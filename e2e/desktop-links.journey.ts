import { expect, readTold, test } from './desktop-fixtures'

test('dials the number that was copied elsewhere', async ({ install }) => {
  const app = await install()
  const page = await app.page()
  const setHotkey = (keys: string) =>
    page.evaluate(accelerator => window.vantri?.hotKeys.sendSetGlobalPhoneHotkey(accelerator), keys)
  await app.takeShortcut('Ctrl+Shift+E')
  // Taken by another program, and needed by all of them.
  await setHotkey('Ctrl+Shift+E')
  await setHotkey('Ctrl+C')
  await setHotkey('Ctrl+Shift+D')
  const results = ['error', 'error', 'success'].map(result => `global-copy-number-hotkey-result ${result}`)
  await expect.poll(() => readTold(page)).toEqual(results)

  await app.leaveProgram()
  await app.writeClipboard(' (555) 123-4567\n')
  await app.pressShortcut('Ctrl+Shift+D')
  await expect.poll(() => readTold(page)).toEqual([...results, 'deep-link tel:(555) 123-4567'])
  expect(await app.windows()).toMatchObject([{ focused: true }])
})

test('gives foreign addresses to the system and keeps the page', async ({ install }) => {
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

test('lets a page have the microphone when the system does, and nothing else', async ({ install }) => {
  const app = await install()
  const page = await app.page()
  const readPermissions = () =>
    page.evaluate(async () => {
      const names = ['microphone', 'geolocation', 'notifications'] as const
      const answers = await Promise.all(names.map(name => navigator.permissions.query({ name })))
      return answers.map(({ state }) => state)
    })
  await expect.poll(readPermissions).toEqual(['granted', 'denied', 'denied'])
  await app.setMicrophoneAccess('denied')
  await expect.poll(readPermissions).toEqual(['denied', 'denied', 'denied'])
  // The phone would report a refusal before the user was asked.
  await app.setMicrophoneAccess('not-determined')
  await expect.poll(readPermissions).toEqual(['granted', 'denied', 'denied'])
  expect(await page.evaluate(() => Notification.permission)).toBe('denied')
})
