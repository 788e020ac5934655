// The list of connected practice software, which users turn on as an experiment.
import integrationAgents from '../local-service/records/integration-agents'
import { openSignedIn } from '../stage/signed-in-page'
import { findAccessibilityFaults, findLowContrastTexts } from './accessibility'
import { expect, getResponseStatuses, test } from './fixtures'

const LIST = '/internal/v1/integration-agents/'

test('administrators see their integrations without secrets, and can authorize an agent', async ({
  context,
  service,
}) => {
  const page = await openSignedIn(context, service, 'anna', '/settings/experiments')
  const entry = page.getByRole('link', { name: 'Integrations Beta' })
  await expect(entry).toHaveCount(0)
  await page.getByRole('switch', { name: /^Enable integration agent management/ }).press('Space')
  await entry.press('Enter')

  const card = (name: string) => page.getByRole('article', { name })
  await expect(page.getByRole('article')).toHaveCount(13)
  await expect(card('Tiblen')).toContainText(/practice-4711.*Client Secret••••••••Office IDs21,22/)
  await expect(card('Kolla')).toContainText('Provider(not set)')
  await expect(card('Halvoro')).toContainText('Paused')
  expect(await page.content()).not.toContain('never-to-be-shown')
  expect(await findAccessibilityFaults(page, 'main')).toEqual([])
  expect(await findLowContrastTexts(page, 'main')).toEqual([])

  const { all } = service.get(integrationAgents).collection
  for (const [name, partner] of [
    ['Brisala', 'brisala'],
    ['Jane', 'jane'],
  ] as const) {
    const gateway = page.waitForEvent('popup')
    await card(name).getByRole('link', { name: 'Authorize' }).press('Enter')
    const agent = all.find(entry => entry.partner === partner)
    await expect((await gateway).locator('body')).toContainText(`${partner} asks whether agent ${agent?.id}`)
  }
  await expect(card('Kolla').getByRole('link')).toHaveCount(0)
})

test('a list that failed to load shows the reason, and loads on the next try', async ({
  context,
  service,
}) => {
  const page = await openSignedIn(context, service, 'anna')
  service.faults.respondWith(503, {
    route: 'GET /internal/v1/integration-agents/',
    body: { message: 'The connectors are being renewed.' },
  })
  await page.goto('/settings/integrations')
  await expect(page.getByRole('alert')).toContainText(
    /Failed to load integrations.*The connectors are being renewed/,
  )
  await page.getByRole('button', { name: 'Try again' }).press('Enter')
  await expect(page.getByRole('article')).toHaveCount(13)

  service.faults.respondWith(200, { route: 'GET /internal/v1/integration-agents/', body: {} })
  await page.reload()
  await expect(page.getByRole('main')).toContainText('No data source integrations are managed here yet.')
})

test('a user without permission reads so, and no request is sent', async ({ context, service }) => {
  const page = await openSignedIn(context, service, 'mia', '/settings/integrations')
  await expect(page.getByText("You don't have permission to access integrations")).toBeVisible()
  expect(getResponseStatuses(service, LIST)).toEqual([])
})
