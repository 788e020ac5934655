import { expect, test } from './fixtures'

test.use({ build: 'kit' })

test('a list leaves its details in sight: it slides over them where it would take most of the page', async ({
  page,
}) => {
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
  await voicemails.getByRole('button', { name: 'Sita Rai' }).first().click()
  await expect(voicemails).toBeHidden()
  await expect(page.getByText('Voicemail 1', { exact: true })).toBeInViewport({ ratio: 1 })
})
