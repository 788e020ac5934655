// The cost of the other languages, for users who read English and for those who don't.
import { readdirSync } from 'node:fs'
import { resolve } from 'node:path'
import { signIn } from '../../stage/signed-in-page'
import { countRenderedComponents, installRenderCounter } from './render-counter'
import { type BenchContext, type Measurement, median } from './stage'

const ROUNDS = 5
/**
 * The least number of rows on the page before the language changes. The result must also render
 * more components than this, which proves that the rows took part.
 */
const ROWS = 300
/**
 * Time for requests that the page sends late, after its first button is visible.
 */
const SETTLING_MS = 2_000
/**
 * The keys become part of the labels, and the values are the paths to open.
 */
const PAGES = { 'the main page': '/login', 'the popup': '/popup.html' }

/**
 * Takes the languages from the names of the files, so ko.json gives ko and a new file is included
 * without a change here. English is left out.
 */
const languages = readdirSync(resolve(import.meta.dirname, '../../locales'))
  .filter(name => name.endsWith('.json') && name !== 'en.json')
  .map(name => name.replace('.json', ''))
/**
 * Matches a script named after a language, a hyphen and eight characters: /ko-a1B2c3D4.js captures
 * ko. The hyphen after the name keeps out scripts whose name merely begins with the same letters.
 */
const TABLE = new RegExp(`/(${languages.join('|')})-[\\w-]{8}\\.js$`)

export async function measureLanguages(bench: BenchContext): Promise<Measurement[]> {
  const measurements: Measurement[] = []
  for (const [name, path] of Object.entries(PAGES)) {
    // The two awaits run one after the other, so the pages don't load at the same time.
    const [english, korean] = [await listTables(bench, path, 'en-US'), await listTables(bench, path, 'ko-KR')]
    // Joining the list also checks its length: one table gives ko, while the same table fetched
    // twice gives ko,ko and misses the limit.
    measurements.push({
      label: `tables of texts that ${name} fetches`,
      value: `${english.length} in English, ${korean.length} in Korean`,
      limit: '0 and 1',
      isWithin: english.length === 0 && korean.join() === 'ko',
    })
  }
  const ratio = await compareFirstPaints(bench)
  const { time, rendered, mounted } = await changeLanguage(bench)
  return [
    ...measurements,
    {
      label: 'the first picture in Telugu',
      value: `${ratio.toFixed(2)} × the English one`,
      limit: '1.3 ×',
      isWithin: ratio <= 1.3,
    },
    {
      label: `another language with ${ROWS} rows on the page`,
      value: `${time.toFixed(0)} ms, renders ${rendered} of ${mounted} components`,
      limit: '200 ms, each once',
      isWithin: time <= 200 && rendered > ROWS && rendered <= mounted,
    },
  ]
}

/**
 * Returns the language of each requested table in the order of the requests, with duplicates. A
 * new context has an empty cache, so nothing is hidden by an earlier call.
 */
async function listTables(
  { browser, service }: BenchContext,
  path: string,
  locale: string,
): Promise<string[]> {
  const context = await browser.newContext({ locale })
  const page = await context.newPage()
  const tables: string[] = []
  page.on('request', request => {
    // Without a match, exec returns null. The empty array then leaves the language undefined, and
    // the request is ignored.
    const [, language] = TABLE.exec(request.url()) ?? []
    if (language) tables.push(language)
  })
  await page.goto(service.webUrl + path)
  await page.getByRole('button').first().waitFor()
  await page.waitForTimeout(SETTLING_MS)
  await context.close()
  return tables
}

/** Compares the first paint in two languages, alternately and with an empty cache. */
async function compareFirstPaints({ browser, service }: BenchContext): Promise<number> {
  const times = { 'en-US': [] as number[], 'te-IN': [] as number[] }
  for (let round = 0; round < ROUNDS; round++) {
    // Taking turns spreads a slow phase of the machine over both languages, so that it affects the
    // ratio less.
    for (const locale of ['en-US', 'te-IN'] as const) {
      const context = await browser.newContext({ locale })
      const page = await context.newPage()
      const startedAt = performance.now()
      // Returns as soon as the navigation is committed, without waiting for the load event. The
      // time then ends when the password field is visible.
      await page.goto(`${service.webUrl}/login`, { waitUntil: 'commit' })
      await page.locator('#password-input').waitFor()
      times[locale].push(performance.now() - startedAt)
      await context.close()
    }
  }
  // Medians of 260 ms and 200 ms give 1.3, which is just within the limit.
  return median(times['te-IN']) / median(times['en-US'])
}

/** Switches from Spanish to English and back, when the texts are already loaded. */
async function changeLanguage({ browser, service }: BenchContext) {
  const context = await browser.newContext({ viewport: { width: 1280, height: 900 } })
  try {
    await context.addInitScript(installRenderCounter)
    const page = await context.newPage()
    await page.goto(`${service.webUrl}/login?returnUrl=/reporting/extension-comparison`)
    await signIn(page, service, 'grace')
    await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
    await page.getByRole('group', { name: 'Date Range' }).getByRole('button').click()
    await page.getByRole('menuitem', { name: 'Last 90 Days' }).click()
    await page.getByRole('button', { name: 'Table', exact: true }).click()
    const rows = page.getByRole('table').locator('tbody tr')
    await rows.first().waitFor()
    // Each click asks for more rows until at least 300 exist. If the button is gone before that,
    // the click runs into its timeout and the measurement fails instead of looping on.
    while ((await rows.count()) < ROWS) {
      await page
        .getByRole('button', { name: /^Show more/i })
        .first()
        .click()
    }
    // Loads the Spanish texts before the measurement and leaves the page in Spanish.
    await page.evaluate(selectLanguage, 'es')
    await page.waitForTimeout(SETTLING_MS)
    const times: number[] = []
    for (let round = 0; round < ROUNDS; round++) {
      // Starting from Spanish, English comes first, so each call is a real change. Five rounds
      // give ten times and end in Spanish again.
      for (const language of ['en', 'es']) times.push(await page.evaluate(selectLanguage, language))
    }
    // The count is a separate change to English, so the page must still be in Spanish here.
    const { rendered, mounted } = await countRenderedComponents(page, () =>
      page.evaluate(selectLanguage, 'en'),
    )
    return { time: median(times), rendered, mounted }
  } finally {
    await context.close()
  }
}

/**
 * Runs in the page, which applies the language as if another tab had changed it. Returns the milliseconds until the
 * page is painted in it.
 */
async function selectLanguage(preferredLanguage: string): Promise<number> {
  const key = 'app-settings'
  const settings = JSON.parse(localStorage.getItem(key) ?? '{}')
  // Replaces only the language and keeps the other settings that are stored.
  localStorage.setItem(key, JSON.stringify({ ...settings, language: { preferredLanguage } }))
  const started = performance.now()
  // A browser fires the storage event only in other tabs than the one that wrote, so this page has
  // to send it to itself.
  window.dispatchEvent(new StorageEvent('storage', { key }))
  while (document.documentElement.lang !== preferredLanguage) await new Promise(requestAnimationFrame)
  // A frame callback runs before the browser paints that frame. The timeout after it resolves in a
  // later task, when the frame has normally been painted.
  await new Promise(requestAnimationFrame)
  await new Promise(resolve => setTimeout(resolve))
  return performance.now() - started
}
