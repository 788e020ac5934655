import { FeatureFlag } from '../renderer/core/analytics/feature-flags'
import { openSignedIn } from '../stage/signed-in-page'
import { expect, test } from './telemetry-fixtures'

const createAnnouncement = (id: string, severity: string, body?: string) => ({
  id,
  severity,
  version: 1,
  title: { en: id },
  ...(body && { body: { en: body } }),
})

test('a critical announcement is shown first and announced once, and dismissing one keeps the focus in the banner', async ({
  context,
  service,
}) => {
  const publish = (...announcements: object[]) =>
    service.analytics.turnOn(FeatureFlag.Announcements, { announcements })
  const initialAnnouncements = [
    createAnnouncement('Maintenance', 'warning'),
    createAnnouncement('Ringtones', 'info'),
  ]
  publish(...initialAnnouncements)
  const page = await openSignedIn(context, service, 'anna')
  const strip = page.locator('[data-slot]:not([inert])')
  await expect(strip).toContainText('Maintenance')
  await page.getByRole('button', { name: 'Next banner' }).press('Enter')
  await expect(strip).toContainText('Ringtones')

  publish(
    ...initialAnnouncements,
    createAnnouncement('Outage', 'critical', 'See the [status](https://status.vantri.example).'),
  )
  await page.evaluate(() => window.posthog?.reloadFeatureFlags())
  await expect(strip).toContainText('Outage')
  await expect(page.locator('[aria-live=assertive]')).toHaveText('Outage. See the status.')
  await expect(page.locator('[aria-live=assertive]')).toBeEmpty()
  await page.getByRole('button', { name: 'Next banner' }).press('Enter')
  await page.getByRole('button', { name: 'Previous banner' }).press('Enter')
  await expect(strip).toContainText('Outage')
  await expect(page.locator('[aria-live=assertive]')).toBeEmpty()

  await page.getByRole('button', { name: 'Next banner' }).press('Enter')
  await strip.getByRole('button', { name: 'Dismiss announcement' }).press('Enter')
  await expect(strip).toContainText('Ringtones')
  await expect(strip.getByRole('button', { name: 'Dismiss announcement' })).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(strip.getByRole('link', { name: 'status' })).toBeFocused()

  await page.reload()
  await expect(strip).toContainText('Outage')
  await expect(page.getByRole('button', { name: 'Next banner' })).toHaveCount(0)
  const shownEvents = service.analytics.events.filter(({ event }) => event === 'shared_announcement_shown')
  expect(shownEvents.map(({ properties }) => properties.announcement_id)).toEqual([
    'Maintenance',
    'Ringtones',
    'Outage',
  ])
})
