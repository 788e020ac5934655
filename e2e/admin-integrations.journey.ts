import type { Page } from '@playwright/test'
import integrations from '../local-service/records/integrations'
import { DENTAL_PBX_ID, HARBOR_NORTH_PBX_ID } from '../local-service/seed'
import { signIn } from '../stage/signed-in-page'
import { findAccessibilityFaults, findLowContrastTexts } from './accessibility'
import { expect, test } from './fixtures'

const getParts = (page: Page) => {
  const admin = page.getByRole('dialog', { name: 'Admin' })
  return {
    admin,
    link: (name: string) => admin.getByRole('link', { name, exact: true }),
    button: (name: string) => page.getByRole('button', { name, exact: true }),
    field: (name: string) => admin.getByRole('textbox', { name }),
    status: admin.getByRole('switch', { name: 'Status' }),
    toast: (text: string) => page.getByRole('status').filter({ hasText: text }),
  }
}

test('a webhook needs a reachable address, and saving it without events asks for confirmation', async ({
  page,
  service,
}) => {
  await page.goto('/login?returnUrl=/admin/integrations')
  await signIn(page, service, 'anna')
  const { admin, link, button, field, status, toast } = getParts(page)
  await expect(admin.getByRole('listitem').filter({ hasText: 'appointments' })).toContainText(
    'Practice Insights',
  )
  expect(await findAccessibilityFaults(page)).toEqual([])
  expect(await findLowContrastTexts(page)).toEqual([])
  await link('Webhooks V2').press('Enter')

  service.faults.respondWith(503, { route: 'PATCH /app/v1/integrations/{id}/', afterMs: 300 })
  await status.press('Space')
  await expect(toast('Failed to update integration status')).toBeVisible()
  await expect(status).not.toBeChecked()
  await status.press('Space')
  await expect(status).toBeChecked()

  await field('Remote ID').fill('a')
  await field('Callback URL').fill('http://www.example.com')
  await page.keyboard.press('Enter')
  await expect(field('Remote ID')).toHaveAccessibleErrorMessage(/Two characters minimum/)
  await expect(field('Callback URL')).toHaveAccessibleErrorMessage(/secure/)
  await field('Remote ID').fill('front-desk')
  await field('Callback URL').fill('https://localhost/events')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('dialog', { name: 'Webhooks v2.0' })).toContainText('Save anyway?')
  await button('Go back').press('Enter')
  await admin.getByRole('checkbox', { name: 'call.ended' }).check()
  await button('Create Integration').press('Enter')
  await expect(admin.getByRole('alert')).toContainText('cannot reach this address')
  await field('Callback URL').fill('https://www.example.com/events')
  const stored = service
    .get(integrations)
    .integrationsOf(DENTAL_PBX_ID)
    .find(({ id }) => id === 6)
  // A colleague has selected an event since the page was loaded.
  Object.assign(stored ?? {}, { selected_events: ['call.started'] })
  service.faults.loseResponse({ route: 'PATCH /app/v1/integrations/{id}/' })
  await button('Create Integration').press('Enter')
  await expect(toast('Integration saved')).toBeVisible()
  await expect(button('Update Integration')).toBeVisible()
  expect(stored).toMatchObject({
    activation: { is_active: true },
    remote_id: 'front-desk',
    callback_url_v2: 'https://www.example.com/events',
    selected_events: ['call.started', 'call.ended'],
  })
})

test('a workstation address that belongs to another extension is rejected and stays in the form', async ({
  page,
  service,
}) => {
  await page.goto('/login?returnUrl=/admin/integrations/5')
  await signIn(page, service, 'anna')
  const { admin, button, field, toast } = getParts(page)
  const workstation = (name: string) => field(`Workstation IP Address: ${name}`)
  await workstation('Anna Peeters').fill('10.0.0.1:0')
  await expect(workstation('Anna Peeters')).toHaveAccessibleErrorMessage(/PORT/)
  await button('Update').press('Enter')
  await expect(admin.getByRole('alert')).toContainText('Anna Peeters: Must be valid PORT Number.')
  await workstation('Anna Peeters').fill('10.0.0.1:8888')
  await workstation('Front desk').fill('10.0.0.1:8888')
  await button('Update').press('Enter')
  await expect(admin.getByRole('alert')).toContainText('belongs to another extension')
  await expect(workstation('Front desk')).toHaveValue('10.0.0.1:8888')
  await workstation('Front desk').fill('10.0.0.2')
  await button('Update').press('Enter')
  await expect(toast('Integration saved')).toBeVisible()
  const integration = service
    .get(integrations)
    .integrationsOf(DENTAL_PBX_ID)
    .find(({ id }) => id === 5)
  expect(integration?.extensions?.map(({ remote_user }) => remote_user).filter(Boolean)).toEqual([
    '10.0.0.1:8888',
    '10.0.0.2',
  ])
})

test('authorization keys are generated, copied as one token, regenerated and removed', async ({
  page,
  context,
  service,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.goto('/login?returnUrl=/admin/api-access')
  await signIn(page, service, 'ruth')
  const { admin, button } = getParts(page)
  const { keys } = service.get(integrations)
  const combine = () => {
    const { key, token, pid } = keys.get(HARBOR_NORTH_PBX_ID) ?? {}
    return [key, token, pid].join('/')
  }
  const first = combine()
  await expect(admin).toContainText(first)
  await button('Copy Combined token').press('Enter')
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe(first)

  service.faults.respondWith(503, { route: 'POST /app/v1/pbxes/{pbxId}/integration-auth-keys/regenerate/' })
  for (const outcome of ['Failed to regenerate authorization keys', 'Combined token']) {
    await button('Regenerate').press('Enter')
    await button('Proceed').press('Enter')
    await expect(admin).toContainText(outcome)
  }
  await expect(admin).not.toContainText(first)
  await expect(admin).toContainText(combine())

  await button('Remove').press('Enter')
  await button('Proceed').press('Enter')
  await expect(admin).toContainText('No authorization keys have been generated yet.')
  await expect(button('Generate')).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(button('Copy ident1')).toBeFocused()
  await expect(admin).toContainText(combine())
})
