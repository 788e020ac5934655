import { signInWithWebPhone } from '../stage/signed-in-page'
import { expect, test } from './desktop-fixtures'

test.use({ hasPbx: true })

test('both windows use the language of the system or the selected one, also for calls and after a restart', async ({
  install,
  startAgain,
  service,
}) => {
  const args = ['--ignore-certificate-errors', '--use-fake-device-for-media-stream']
  const app = await install({ page: 'built', args, language: 'es-419' })
  const main = await app.page()
  await signInWithWebPhone(main, service, 'anna')
  await expect(main.getByRole('heading', { name: 'Llamadas' })).toBeFocused()
  const popup = await app.page('/popup')
  await expect(popup.locator('html')).toHaveAttribute('lang', 'es')
  const hasPhone = () => service.pbx.requests.some(({ method }) => method === 'SUBSCRIBE')
  await expect.poll(hasPhone, { timeout: 30_000 }).toBe(true)
  await app.leaveProgram()
  const caller = service.pbx.getExternalPhone('+12025550101', 'Lena')
  void caller.call('anna')
  await expect(popup.locator('[aria-live=polite][aria-atomic=true]')).toContainText(
    'Llamada entrante de Lena',
  )
  caller.hangUp()

  await main.goto(new URL('/settings/profile#language', main.url()).href)
  await main.locator('#language').getByRole('button', { name: 'Seleccionar' }).dispatchEvent('click')
  await main.getByRole('option', { name: 'Francés (Canadá)' }).dispatchEvent('click')
  for (const page of [main, popup]) await expect(page.locator('html')).toHaveAttribute('lang', 'fr-CA')
  // Chromium needs a moment to store the language.
  await app.quit(500)
  const restartedApp = await startAgain(app)
  await expect((await restartedApp.page()).getByRole('button', { name: 'Appels', exact: true })).toBeVisible()
  await expect((await restartedApp.page('/popup')).locator('html')).toHaveAttribute('lang', 'fr-CA')
})
