// Users whose browser or system uses a language other than American English.
import { readFile } from 'node:fs/promises'
import { openSignedIn } from '../stage/signed-in-page'
import { expect, test } from './telemetry-fixtures'

test('without a stored choice, the first paint uses the language of the browser, or English', async ({
  browser,
  service,
}) => {
  // A Spanish region without special treatment here, es-AR, has to get Spanish, whereas fr-FR
  // falls back to English.
  for (const [locale, expected, unexpected] of [
    ['es-AR', 'Iniciar Sesión', 'Log In'],
    ['fr-FR', 'Log In', 'Connexion'],
  ] as const) {
    const context = await browser.newContext({ locale })
    const page = await context.newPage()
    // The script runs before those of the page, so the observer is in place for the first render.
    // It collects the texts that buttons have had, which also catches a language shown briefly and
    // then replaced.
    await page.addInitScript(() => {
      const renderedTexts = new Set<string | null>()
      const observer = new MutationObserver(() => {
        for (const button of document.querySelectorAll('button')) renderedTexts.add(button.textContent)
      })
      observer.observe(document, { childList: true, subtree: true, characterData: true })
      // Stored on the window, so that the later evaluate call can reach the set.
      Object.assign(window, { renderedTexts })
    })
    await page.goto(`${service.webUrl}/login`)
    await expect(page.getByRole('button', { name: expected, exact: true })).toBeVisible()
    const renderedTexts = await page.evaluate(() => [...Object(window).renderedTexts])
    expect(renderedTexts).toContain(expected)
    expect(renderedTexts).not.toContain(unexpected)
    await context.close()
  }
})

test('when the texts of a language fail to load, the app works in English and reports the failure', async ({
  browser,
  service,
}) => {
  const context = await browser.newContext({ locale: 'ko-KR' })
  // The route is set before a page opens, so the first request for the Korean texts already fails.
  await context.route(/\/assets\/ko-/, route => route.abort())
  const page = await openSignedIn(context, service, 'anna', '/faxes')
  await expect(page.getByRole('button', { name: 'Calls', exact: true })).toBeVisible()
  // The reports are turned into text anew at each poll, because they arrive while the test waits.
  const reported = () => JSON.stringify(service.crashReports.reports)
  await expect.poll(reported).toContain('The texts for ko-KR could not be fetched')
  await context.close()
})

test('in Spanish, a list that fails to load shows Spanish texts', async ({ browser, service }) => {
  const context = await browser.newContext({ locale: 'es-MX' })
  const page = await openSignedIn(context, service, 'anna')
  // The delay of a second keeps the request pending long enough for the loading text to be seen
  // before the error appears.
  service.faults.respondWith(503, { route: 'GET /internal/v1/integration-agents/', afterMs: 1_000 })
  await page.goto('/settings/integrations')
  await expect(page.getByRole('main')).toContainText('Cargando')
  await page.getByRole('button', { name: 'Intentar de nuevo' }).press('Enter')
  await expect(page.getByRole('article')).toHaveCount(13)
  await context.close()
})

test('a report exported in Korean has Korean headings and the same numbers as in English', async ({
  browser,
  service,
}) => {
  // Each export gets its own browser context, so the language of one run cannot carry over to the
  // other. The patterns for shared controls list both languages because the same steps run in
  // each.
  const readExport = async (locale: string, button: string) => {
    const context = await browser.newContext({ locale })
    const page = await openSignedIn(context, service, 'anna', '/reporting/extension-comparison')
    // Shortly after midnight, there are only a few calls of today.
    await page
      .getByRole('group', { name: /Date Range|날짜 범위/ })
      .getByRole('button')
      .click()
    await page.getByRole('menuitem', { name: /Last 7 Days|지난 7일/ }).click()
    const download = page.waitForEvent('download')
    await page.getByRole('button', { name: button, exact: true }).click()
    const lines = (await readFile(await (await download).path(), 'utf8')).split('\n')
    await context.close()
    // Lines above the headings are left out of the comparison. Without a match the index is -1, so
    // headings is undefined and the check for the Korean headings fails.
    const first = lines.findIndex(line => /(Total Calls|총 통화)/.test(line))
    return { headings: lines[first], rows: lines.slice(first + 1) }
  }
  const english = await readExport('en-US', 'Export CSV')
  const korean = await readExport('ko-KR', 'CSV 내보내기')
  expect(korean.headings).toContain('내선,총 통화 수')
  // Two exports without data would be equal as well, so a minimum number of rows is required
  // first.
  expect(english.rows.length).toBeGreaterThan(3)
  expect(korean.rows).toEqual(english.rows)
})

test('an open filter and an open confirmation change to the language that another tab chooses', async ({
  context,
  service,
}) => {
  // The four tabs share one browser context and thus its storage, through which a choice in one
  // can reach the others.
  const [calls, missedCalls, voicemails, settings] = await Promise.all(
    ['/calls', '/missed-calls', '/voicemails', '/settings/profile#language'].map(path =>
      openSignedIn(context, service, 'anna', path),
    ),
  )
  // The check also narrows the types, as elements taken from an array of unknown length may be
  // undefined.
  if (!calls || !missedCalls || !voicemails || !settings) throw new Error('A tab is missing.')
  for (const [page, item] of [
    [calls, 'Answered'],
    [missedCalls, 'Abandoned'],
  ] as const) {
    await page.getByRole('main').getByRole('button', { name: 'Filter' }).click()
    // The filter is chosen but not applied yet, so the language changes while the dialog holds an
    // unsaved choice.
    await page.getByRole('dialog').getByRole('button', { name: item, exact: true }).click()
  }
  await voicemails.getByRole('main').locator('[data-index]').first().click()
  await voicemails.getByRole('main').getByRole('button', { name: 'Delete', exact: true }).click()
  await expect(voicemails.getByRole('alertdialog', { name: 'Delete Voicemail?' })).toBeVisible()

  await settings
    .locator('#language')
    .getByRole('button', { name: /Select Language/ })
    .press('Enter')
  await settings.getByRole('option', { name: /^Spanish$/ }).click()

  // None of the tabs is reloaded, so the open dialog itself has to change its texts.
  await expect(voicemails.getByRole('alertdialog', { name: '¿Eliminar Correo de Voz?' })).toBeVisible()
  for (const [page, item] of [
    [calls, 'Contestada'],
    [missedCalls, 'Abandonada'],
  ] as const) {
    const dialog = page.getByRole('dialog')
    // The pressed state shows that the choice made under the English label has survived the
    // translation.
    await expect(dialog.getByRole('button', { name: item, exact: true, pressed: true })).toBeVisible()
    await dialog.getByRole('button', { name: 'Aplicar filtros' }).click()
  }
  // The applied filter reaches the address, so the choice still works under its Spanish label.
  await expect(calls).toHaveURL(/miss=0/)
})
