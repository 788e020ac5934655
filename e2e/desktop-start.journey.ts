import { expect, getMessagesFromShell, test } from './desktop-fixtures'

test('the app starts with one window on the sign-in page, and serves only its own files', async ({
  install,
}) => {
  const app = await install({ page: 'built', manifest: { buildEnv: 'beta' } })
  const page = await app.page()
  await expect(page.getByRole('button', { name: 'Log In' })).toBeVisible()
  await expect(page.getByText('v1.1.4')).toBeVisible()
  await expect(page.getByText('beta', { exact: true })).toBeVisible()
  expect(await app.windows()).toMatchObject([
    { url: expect.stringMatching('^vururarevod://bundle/'), bounds: { width: 1280, height: 720 } },
  ])
  expect(await page.evaluate(() => window.vantri?.channels.getCurrentChannel())).toBe('beta')

  const home = new URL(page.url()).origin
  for (const [address, status] of [
    [`${home}/../package.json`, 404],
    [`${home}/missing.png`, 404],
    [`${home}/calls/1`, 200],
  ] as const) {
    const response = page.waitForResponse(response => response.url() === new URL(address).href)
    await page.evaluate(source => {
      new Image().src = source
    }, address)
    expect((await response).status(), address).toBe(status)
  }
})

test('a second launch passes its link to the running app, brings it to the front and exits', async ({
  install,
}) => {
  const standard = await install()
  // The edition of a partner runs beside the standard one.
  const partnerId = 'acme'
  const edition = await install({ manifest: { partnerId } })
  const editionPage = await edition.page()
  expect(await editionPage.evaluate(() => window.vantri?.getPartnerId())).toBe(partnerId)
  for (const [app, link] of [
    [standard, 'tel:+15551234567'],
    [edition, 'tel:+15557654321'],
  ] as const) {
    await app.leaveProgram()
    expect(await app.launchAgain(link)).toMatchObject({ code: 0 })
    const page = await app.page()
    await expect.poll(() => getMessagesFromShell(page)).toEqual([`deep-link ${link}`])
    expect(await app.windows()).toMatchObject([{ focused: true }])
  }
})

test('the link that started the app opens once, even if the page loads slowly', async ({ install }) => {
  const slow = `<!doctype html><title>Slow page</title><script>
    setTimeout(async () => { receivedMessages = [await vantri.invoke('deep-link:take-launch-url')] }, 5000)
  </script>`
  const app = await install({ page: slow, args: ['tel:+15551234567'] })
  const page = await app.page()
  const readLink = () => page.evaluate(() => globalThis.receivedMessages)
  await expect.poll(readLink).toEqual(['tel:+15551234567'])
  await page.reload()
  // macOS passes the link after the start, when this page isn't listening yet.
  await app.fire('open-url', 'vantri://voicemails')
  await expect.poll(readLink).toEqual(['vantri://voicemails'])
  await page.reload()
  await expect.poll(readLink).toEqual([null])
})
