import { expect, test } from './desktop-fixtures'

test('the menu reflects the theme and the sign-in state of the page, and shows the installed version', async ({
  install,
}) => {
  const app = await install({ manifest: { buildEnv: 'beta' } })
  const page = await app.page()
  await page.evaluate(() => {
    const { receive } = Object(window.vantri)
    receive('set-color-mode', (mode: string) => receivedMessages.push(mode))
    receive('open-settings', () => receivedMessages.push('settings'))
  })
  const readItems = async () => {
    const [file, , view] = await app.menu()
    const themes = view?.items.find(({ label }) => label === 'Theme')?.items
    return [file?.items[1]?.enabled, themes?.find(({ checked }) => checked)?.label]
  }
  await app.clickMenuItem('settings')
  await app.clickMenuItem('theme-dark')
  await expect.poll(() => page.evaluate(() => receivedMessages)).toEqual(['dark'])
  expect(await readItems()).toEqual([false, 'Light'])

  await page.evaluate(() => {
    window.vantri?.send('color-mode-changed', 'dark')
    window.vantri?.send('update-menus-after-auth', { enableAuthedMenuItems: true })
  })
  await expect.poll(readItems).toEqual([true, 'Dark'])
  await app.clickMenuItem('settings')
  await expect.poll(() => page.evaluate(() => receivedMessages)).toEqual(['dark', 'settings'])

  await app.clickMenuItem('File', 'About')
  const about = await app.nextBox()
  expect(about).toMatchObject({
    title: 'About Vantri Vavov',
    detail: expect.stringMatching('^Version 1.1.4-beta\n'),
  })
  about.clickButton('Copy version')
  await expect.poll(app.readClipboard).toMatch(/^Vantri Vavov 1\.1\.4-beta \(Electron /)
})
