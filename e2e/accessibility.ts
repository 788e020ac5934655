import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { Page } from '@playwright/test'
import type { AxeResults, RunOptions } from 'axe-core'

const engine = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

/**
 * What a person with a disability would stumble over on this page, or on a part of it, as it stands; each fault
 * with its places.
 */
export async function findSeriousFaults(page: Page, part = 'html'): Promise<string[]> {
  // Evaluated, not added to the page as a script: its security policy would refuse that.
  await page.evaluate(engine)
  const { violations } = await page.evaluate<AxeResults, [string, RunOptions]>(
    ([selector, settings]) => Reflect.get(window, 'axe').run(selector, settings),
    [part, { resultTypes: ['violations'] }],
  )
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ id, nodes }) => `${id}: ${nodes.map(({ target }) => target.join(' ')).join(', ')}`)
}
