import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { Page } from '@playwright/test'
import type { AxeResults, RunOptions } from 'axe-core'

const engine = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

/** What a person with a disability would stumble over in this part of the page; each fault with its places. */
export function findSeriousFaults(page: Page, within = 'html'): Promise<string[]> {
  return findFaults(page, within, { resultTypes: ['violations'] })
}

/** Texts that are too pale in one of the themes, by day or by night. The page is left in the last of them. */
export async function findPaleTexts(page: Page, within = 'html'): Promise<string[]> {
  // Without it, colours would still be changing.
  await page.emulateMedia({ reducedMotion: 'reduce' })
  const faults: string[] = []
  for (const theme of ['standard', 'halvoro', 'morvane', 'brisala', 'tiblen']) {
    for (const colorMode of ['light', 'dark']) {
      await page
        .locator('html')
        .evaluate((html, look) => Object.assign(html.dataset, look), { theme, colorMode })
      const found = await findFaults(page, within, { runOnly: ['color-contrast'] })
      faults.push(...found.map(fault => `${theme}, ${colorMode}: ${fault}`))
    }
  }
  return faults
}

async function findFaults(page: Page, within: string, options: RunOptions): Promise<string[]> {
  // Evaluated, not added to the page as a script: its security policy would refuse that.
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(engine)
  // What is still fading in is paler than it will be.
  await page.evaluate(async () => {
    const passing = document
      .getAnimations()
      .filter(({ effect }) => effect?.getTiming().iterations !== Infinity)
    await Promise.allSettled(passing.map(({ finished }) => finished))
  })
  const { violations } = await page.evaluate<AxeResults, [string, RunOptions]>(
    ([selector, settings]) => Reflect.get(window, 'axe').run(selector, settings),
    [within, options],
  )
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ id, nodes }) => `${id}: ${nodes.map(({ target }) => target.join(' ')).join(', ')}`)
}

/** Collects what a screen reader announces from now on. The returned function reads the list. */
export async function collectAnnouncements(page: Page): Promise<() => Promise<string[]>> {
  await page.evaluate(() => {
    const announcements: string[] = []
    const collect = (mutations: MutationRecord[]) => {
      for (const { target } of mutations) {
        const element = target instanceof Element ? target : target.parentElement
        const text = element?.closest('[aria-live], [role=status], [role=alert]')?.textContent
        if (text && text !== announcements.at(-1)) announcements.push(text)
      }
    }
    new MutationObserver(collect).observe(document, { subtree: true, childList: true, characterData: true })
    Object.assign(window, { announcements })
  })
  return () => page.evaluate((): string[] => Reflect.get(window, 'announcements'))
}
