import { readdirSync } from 'node:fs'
import { resolve } from 'node:path'
import { findPaleTexts, findSeriousFaults } from './accessibility'
import { expect, test } from './fixtures'

test.use({ build: 'kit' })

for (const file of readdirSync(resolve(import.meta.dirname, '../renderer/app/kit/families'))) {
  const family = file.replace('.tsx', '')
  test(`${family}: accessible in every state, legible in every theme and colour mode`, async ({ page }) => {
    await page.goto(`/kit/${family}`)
    expect(await findSeriousFaults(page)).toEqual([])
    expect(await findPaleTexts(page)).toEqual([])
  })
}
