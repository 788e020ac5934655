import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { Page } from '@playwright/test'
import type { AxeResults, RunOptions } from 'axe-core'

const engine = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

/** Returns the serious accessibility faults in this part of the page, each with the elements concerned. */
export function findAccessibilityFaults(page: Page, within = 'html'): Promise<string[]> {
  return findFaults(page, within, { resultTypes: ['violations'] })
}

/** Returns the texts with too little contrast in any theme, light or dark. The page keeps the last theme. */
export async function findLowContrastTexts(page: Page, within = 'html'): Promise<string[]> {
  // Colors would otherwise still be changing during the check.
  await page.emulateMedia({ reducedMotion: 'reduce' })
  const faults: string[] = []
  for (const theme of ['standard', 'halvoro', 'morvane', 'brisala', 'tiblen']) {
    for (const colorMode of ['light', 'dark']) {
      await page
        .locator('html')
        .evaluate((html, attributes) => Object.assign(html.dataset, attributes), { theme, colorMode })
      const found = await findFaults(page, within, { runOnly: ['color-contrast'] })
      faults.push(...found.map(fault => `${theme}, ${colorMode}: ${fault}`))
    }
  }
  return faults
}

async function findFaults(page: Page, within: string, options: RunOptions): Promise<string[]> {
  // The page's security policy would block a script element, so the code is evaluated.
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(engine)
  // Elements that are still fading in have less contrast than afterwards.
  await page.evaluate(async () => {
    const finiteAnimations = document
      .getAnimations()
      .filter(({ effect }) => effect?.getTiming().iterations !== Infinity)
    await Promise.allSettled(finiteAnimations.map(({ finished }) => finished))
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
