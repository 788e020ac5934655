// People whose browser or system doesn't speak American English.
import { readFile } from 'node:fs/promises'
import { openSignedIn } from '../stage/signed-in-page'
import { expect, test } from './telemetry-fixtures'

test('whoever has chosen nothing reads the words of the browser from the first picture on', async ({
  browser,
  service,
}) => {
  for (const [locale, shown, never] of [
    ['es-AR', 'Iniciar Sesión', 'Log In'],
    ['fr-FR', 'Log In', 'Connexion'],
  ] as const) {
    const context = await browser.newContext({ locale })
    const page = await context.newPage()
    await page.addInitScript(() => {
      const drawn = new Set<string | null>()
      const observer = new MutationObserver(() => {
        for (const button of document.querySelectorAll('button')) drawn.add(button.textContent)
      })
      observer.observe(document, { childList: true, subtree: true, characterData: true })
      Object.assign(window, { drawn })
    })
    await page.goto(`${service.webUrl}/login`)
    await expect(page.getByRole('button', { name: shown, exact: true })).toBeVisible()
    const drawn = await page.evaluate(() => [...Object(window).drawn])
    expect(drawn).toContain(shown)
    expect(drawn).not.toContain(never)
    await context.close()
  }
})

test('without the words of a language the app works in English, and the failure is reported', async ({
  browser,
  service,
}) => {
  const context = await browser.newContext({ locale: 'ko-KR' })
  await context.route(/\/assets\/ko-/, route => route.abort())
  const page = await openSignedIn(context, service, 'anna', '/faxes')
  await expect(page.getByRole('button', { name: 'Calls', exact: true })).toBeVisible()
  const reported = () => JSON.stringify(service.crashReports.reports)
  await expect.poll(reported).toContain('The texts for ko-KR could not be fetched')
  await context.close()
})

test('a report for a Korean office has Korean headings above the same numbers', async ({
  browser,
  service,
}) => {
  const readExport = async (locale: string, button: string) => {
    const context = await browser.newContext({ locale })
    const page = await openSignedIn(context, service, 'anna', '/reporting/extension-comparison')
    const download = page.waitForEvent('download')
    await page.getByRole('button', { name: button, exact: true }).click()
    const lines = (await readFile(await (await download).path(), 'utf8')).split('\n')
    await context.close()
    const first = lines.findIndex(line => /(Total Calls|총 통화)/.test(line))
    return { headings: lines[first], rows: lines.slice(first + 1) }
  }
  const english = await readExport('en-US', 'Export CSV')
  const korean = await readExport('ko-KR', 'CSV 내보내기')
  expect(korean.headings).toContain('내선,총 통화 수')
  expect(english.rows.length).toBeGreaterThan(3)
  expect(korean.rows).toEqual(english.rows)
})
