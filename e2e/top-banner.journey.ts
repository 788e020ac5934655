import { openSignedInWithWebPhone, signInWithWebPhone } from '../stage/signed-in-page'
import { findAccessibilityFaults, findLowContrastTexts } from './accessibility'
import { expect, test } from './fixtures'

for (const isRestarted of [true, false]) {
  test(`Do Not Disturb ends after 30 minutes, ${isRestarted ? 'also after a restart' : 'also while the app is closed'}`, async ({
    context,
    service,
  }) => {
    await context.clock.install()
    const passTime = async (minutes: number) => {
      service.faults.clockSkewMs += minutes * 60_000
      await context.clock.fastForward(minutes * 60_000)
    }
    const page = await openSignedInWithWebPhone(context, service, 'anna')
    await page.getByRole('button', { name: 'Do Not Disturb options' }).click()
    await page.getByRole('menuitem', { name: 'Do not disturb for 30 minutes' }).click()
    await expect(page.getByRole('button', { name: /^Do Not Disturb\s*Until/ })).toBeVisible()
    await page.close()

    await passTime(10)
    if (isRestarted) {
      const next = await context.newPage()
      await next.goto(service.webUrl)
      await expect(next.getByRole('button', { name: /^Do Not Disturb\s*Until/ })).toBeVisible()
      await passTime(19)
      await expect(next.getByRole('button', { name: /^Do Not Disturb\s*Until/ })).toBeVisible()
      await passTime(1)
      await expect(next.getByRole('button', { name: 'Receiving Calls' })).toBeVisible()
    } else {
      await passTime(20)
      const next = await context.newPage()
      await next.goto(service.webUrl)
      await expect(next.getByRole('button', { name: 'Receiving Calls' })).toBeVisible()
    }
  })
}

test('all controls of the banner are accessible, and reachable in a narrow window', async ({
  page,
  service,
}) => {
  await page.goto('/login')
  await signInWithWebPhone(page, service, 'jose')
  await page.getByRole('option', { name: 'Bright Smile Dental' }).click()
  const banner = page.getByRole('banner')
  await banner.getByRole('button', { name: 'Receiving Calls' }).click()
  expect(await findLowContrastTexts(page, 'header')).toEqual([])

  await page.setViewportSize({ width: 480, height: 600 })
  expect(await findAccessibilityFaults(page, 'header')).toEqual([])
  for (const control of await banner.getByRole('button').all()) {
    await expect(control).toBeInViewport({ ratio: 1 })
    if (!(await control.getAttribute('aria-haspopup'))) continue
    await control.press('Enter')
    const menu = page.locator('[data-scope=popover]').first()
    await expect(menu).toBeInViewport({ ratio: 1 })
    expect(await findAccessibilityFaults(page, '[data-scope=popover]')).toEqual([])
    await page.keyboard.press('Escape')
    await expect(control).toBeFocused()
  }
})

test('an agent who logs out leaves the queues, even if one of the requests gets no response', async ({
  context,
  service,
}) => {
  const page = await openSignedInWithWebPhone(context, service, 'anna', { callCenter: { isEnabled: true } })
  service.faults.silence({ route: 'PUT /app/v1/extensions/{id}/call-queues/log-out/' })
  await page.getByRole('button', { name: 'Anna Peeters', exact: true }).click()
  await page.getByRole('menuitem', { name: 'Log Out' }).click()
  await expect(page).toHaveURL(/\/login/)
  const changes = service.requests.filter(request => request.method === 'PATCH')
  expect(changes.map(request => request.body)).toEqual([{ agent_status_id: null, logged_in: false }])
})
