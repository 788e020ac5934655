import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { Page } from '@playwright/test'
import type { AxeResults, RunOptions } from 'axe-core'

const engine = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

/** What a person with a disability would stumble over on this page as it stands; each fault with its places. */
export async function findSeriousFaults(page: Page): Promise<string[]> {
  // Evaluated, not added to the page as a script: its security policy would refuse that.
  await page.evaluate(engine)
  const { violations } = await page.evaluate<AxeResults, RunOptions>(
    settings => Reflect.get(window, 'axe').run(document, settings),
    { resultTypes: ['violations'] },
  )
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ id, nodes }) => `${id}: ${nodes.map(({ target }) => target.join(' ')).join(', ')}`)
}
