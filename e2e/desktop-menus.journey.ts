import { createServer } from 'node:http'
import { expect, test } from './desktop-fixtures'

test('the menu follows the page, and tells what is installed', async ({ install }) => {
  const app = await install({ manifest: { buildEnv: 'beta' } })
  const page = await app.page()
  await page.evaluate(() => {
    const { receive } = Object(window.vantri)
    receive('set-color-mode', (mode: string) => told.push(mode))
    receive('open-settings', () => told.push('settings'))
  })
  const readItems = async () => {
    const [file, , view] = await app.menu()
    const themes = view?.items.find(({ label }) => label === 'Theme')?.items
    return [file?.items[1]?.enabled, themes?.find(({ checked }) => checked)?.label]
  }
  await app.chooseMenuItem('settings')
  await app.chooseMenuItem('theme-dark')
  await expect.poll(() => page.evaluate(() => told)).toEqual(['dark'])
  expect(await readItems()).toEqual([false, 'Light'])

  await page.evaluate(() => {
    window.vantri?.send('color-mode-changed', 'dark')
    window.vantri?.send('update-menus-after-auth', { enableAuthedMenuItems: true })
  })
  await expect.poll(readItems).toEqual([true, 'Dark'])
  await app.chooseMenuItem('settings')
  await expect.poll(() => page.evaluate(() => told)).toEqual(['dark', 'settings'])

  await app.chooseMenuItem('File', 'About')
  const about = await app.nextBox()
  expect(about).toMatchObject({
    title: 'About Vantri Vavov',
    detail: expect.stringMatching('^Version 1.1.4-beta\n'),
  })
  about.choose('Copy version')
  await expect.poll(app.readClipboard).toMatch(/^Vantri Vavov 1\.1\.4-beta \(Electron /)
})

test('speaks to the service in the name of the web app, and shows what it has to say', async ({
  install,
}) => {
  const service = createServer((request, response) => {
    response.setHeader('Access-Control-Allow-Origin', 'https://app.example')
    const buttons = [
      { text: 'Later', isCancel: true },
      { text: 'Read', url: 'https://help.example/' },
    ]
    const feed = [{ versions: ['1.1.4'], type: 'party', title: 'News', message: 'Read this', buttons }]
    response.end(request.url === '/feed' ? JSON.stringify(feed) : request.headers.origin)
  })
  await new Promise<void>(resolve => service.listen(0, '127.0.0.1', resolve))
  const address = service.address()
  const host = `127.0.0.1:${typeof address === 'object' ? address?.port : ''}`
  const url = `http://${host}/`
  try {
    const deployment = { apiHosts: [host], startupMessages: `${url}feed`, serverTime: url }
    const app = await install({ manifest: { deployment } })
    const message = await app.nextBox()
    expect(message).toMatchObject({ type: 'info', title: 'News', buttons: ['Later', 'Read'] })
    message.choose('Read')
    await expect.poll(() => app.openedExternally).toEqual(['https://help.example/'])

    const page = await app.page()
    const ask = async (target: string) => (await fetch(target)).text()
    expect(await page.evaluate(ask, url)).toBe('http://127.0.0.1')
    const time = await page.evaluate(() => window.vantri?.invoke('get-server-time'))
    expect(Math.abs(Number(time) - Date.now())).toBeLessThan(30_000)
  } finally {
    service.close()
  }
})
