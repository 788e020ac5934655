import { FeatureFlag } from '../renderer/core/analytics/feature-flags'
import { openSignedIn } from './fixtures'
import { expect, test } from './telemetry-fixtures'

test('analytics learn who works with which release, once, and what was done before the client came', async ({
  context,
  service,
}) => {
  const { events } = service.analytics
  const find = (name: string) => events.filter(entry => entry.event === name)
  const page = await openSignedIn(context, service, 'anna')
  await expect.poll(() => find('auth_login_succeeded')).toHaveLength(1)
  expect(events[0]?.properties).toMatchObject({
    distinct_id: '1',
    platform: 'web',
    channel: 'web',
    app_version: expect.stringMatching(/^\d/),
    session_id: expect.stringMatching(/^[\da-f-]{36}$/),
  })
  await page.reload()
  await expect.poll(() => find('$set')).toHaveLength(1)
  await page.reload()
  await expect.poll(() => find('$pageview')).toHaveLength(2)
  expect(find('$set')).toHaveLength(1)
})

test('nothing is told while telling is switched off', async ({ context, service }) => {
  service.analytics.turnOff(FeatureFlag.PosthogCaptureEnabled)
  const page = await openSignedIn(context, service, 'anna')
  const areFlagsLoaded = () => window.posthog?.isFeatureEnabled('posthog-capture-enabled') === false
  await page.waitForFunction(areFlagsLoaded)
  await page.reload()
  await page.waitForFunction(areFlagsLoaded)
  await page.close({ runBeforeUnload: true })
  expect(service.analytics.events).toEqual([])
})

test.describe('a deployment without keys', () => {
  test.use({ hasTelemetry: false })

  test('has the whole app, and asks nobody else', async ({ context, service }) => {
    const asked: string[] = []
    context.on('request', request => void asked.push(new URL(request.url()).pathname))
    const page = await openSignedIn(context, service, 'anna')
    await page.reload()
    await expect(page.getByRole('main')).toBeVisible()
    await page.waitForLoadState('networkidle')
    expect(asked.filter(path => path.startsWith('/analytics'))).toEqual([])
  })
})
