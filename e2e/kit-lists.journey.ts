/*
 * Drives the list page of the kit at the default window size and then at a width of 600 pixels,
 * checking which of its two panels can be seen.
 */
import { expect, test } from './fixtures'

test.use({ build: 'kit' })

test('a list is shown beside its details, and in a narrow window opens over them', async ({ page }) => {
  await page.goto('/kit/lists')
  const details = page.getByText('No Voicemail Selected')
  const voicemails = page.locator('#responsive-page-list-panel')
  await expect(voicemails).toBeInViewport({ ratio: 1 })
  await expect(details).toBeInViewport({ ratio: 1 })
  await expect(page.getByRole('button', { name: 'Show list' })).toHaveCount(0)

  await page.setViewportSize({ width: 600, height: 700 })
  await expect(voicemails).toBeHidden()
  await expect(details).toBeInViewport({ ratio: 1 })
  await page.getByRole('button', { name: 'Show list' }).click()
  // Several buttons may carry this name, and Playwright refuses to click when more than one
  // matches.
  await voicemails.getByRole('button', { name: 'Sita Rai' }).first().click()
  await expect(voicemails).toBeHidden()
  await expect(page.getByText('Voicemail 1', { exact: true })).toBeInViewport({ ratio: 1 })
})
