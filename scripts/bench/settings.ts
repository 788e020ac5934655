// Switching between the sections of the settings: how soon each one appears, and what it loads for that.
import type { Page } from '@playwright/test'
import { openSignedInWithWebPhone } from '../../stage/signed-in-page'
import { type BenchContext, type Measurement, median } from './stage'

const ROUNDS = 5
const SCRIPT_OF_SECTION = /\/([a-z-]+)-settings-[^/]+\.js$/

interface Opening {
  /** The name of the section in its address. */
  section: string
  time: number
  /** The sections whose scripts were loaded meanwhile. */
  fetched: string[]
}

export async function measureSettings({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext()
  try {
    const page = await openSignedInWithWebPhone(context, service, 'anna')
    const fetched: string[] = []
    page.on('request', request => {
      const [, section] = SCRIPT_OF_SECTION.exec(request.url()) ?? []
      if (section) fetched.push(section)
    })
    await page.goto(`${service.webUrl}/settings/none`)
    const entries = page.getByRole('main').getByRole('navigation').getByRole('link')
    await entries.first().waitFor()
    const openings: Opening[] = []
    for (let round = 0; round < ROUNDS; round++) {
      for (let entry = 0; entry < (await entries.count()); entry++) {
        fetched.length = 0
        const time = await page.evaluate(openSection, entry)
        if (time !== undefined) openings.push({ section: readSection(page), time, fetched: [...fetched] })
      }
    }
    const sections = new Set(openings.map(({ section }) => section))
    const foreign = openings.flatMap(opening =>
      opening.fetched.filter(name => name !== opening.section && sections.has(name)),
    )
    const [slowest, ...others] = [...sections]
      .map(name => ({
        name,
        time: median(openings.filter(({ section }) => section === name).map(({ time }) => time)),
      }))
      .sort((one, other) => other.time - one.time)
    if (!slowest) throw new Error('No section has shown anything.')
    return [
      {
        label: `a switch between ${sections.size} sections of the settings`,
        value: `${slowest.time.toFixed(0)} ms for ${slowest.name}, ${median(others.map(({ time }) => time)).toFixed(0)} for others`,
        limit: '100 ms',
        isWithin: slowest.time <= 100,
      },
      {
        label: 'a section of the settings that is opened',
        value: `loads ${foreign.length} scripts of others`,
        limit: 'none',
        isWithin: foreign.length === 0,
      },
    ]
  } finally {
    await context.close()
  }
}

function readSection(page: Page): string {
  return new URL(page.url()).pathname.split('/').at(-1)?.replaceAll('_', '-') ?? ''
}

/** Runs in the page. Returns the time until the section was painted, or undefined for an empty one. */
async function openSection(entry: number): Promise<number | undefined> {
  const longestWaitMs = 1_000
  const menu = document.querySelector('main nav')
  const link = menu?.querySelectorAll('a')[entry]
  const start = performance.now()
  link?.click()
  while (performance.now() - start < longestWaitMs) {
    await new Promise(requestAnimationFrame)
    const panel = document.querySelector('main div[tabindex="-1"]')
    const isShown = panel?.firstElementChild && !panel.querySelector('[aria-busy]')
    if (link?.ariaCurrent === 'page' && isShown) {
      await new Promise(requestAnimationFrame)
      return performance.now() - start
    }
  }
  return undefined
}
