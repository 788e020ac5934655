import { findSeriousFaults } from './accessibility'
import { expect, test } from './fixtures'

test.use({ build: 'kit' })

for (const mode of ['light', 'dark']) {
  test(`every component is accessible in every theme, ${mode}`, async ({ page }) => {
    await page.goto(`/kit?mode=${mode}`)
    for (const theme of ['standard', 'halvoro', 'morvane', 'brisala', 'tiblen']) {
      await page.getByRole('link', { name: theme }).click()
      await expect(page.locator('html')).toHaveAttribute('data-theme', theme)
      expect(await findSeriousFaults(page)).toEqual([])
    }
  })
}
