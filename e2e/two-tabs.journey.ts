import { expect, test } from './phone-fixtures'

test.use({ build: 'release' })

test('no tab changes the PBX while somebody talks in another', async ({ openDesk, service }) => {
  const caller = service.pbx.outside('+12025550101', 'Maria Lopez')
  const { page } = await openDesk('anna', 500)
  service.people.find('anna').pbx_ids.push(8)
  const other = await page.context().newPage()
  await other.goto(`${service.webUrl}/calls`)
  await expect(other.getByRole('button', { name: /^Switch PBX/ })).toBeVisible()
  void caller.call('anna')
  await page.getByRole('button', { name: 'Accept Call' }).click()
  await expect(page.getByRole('button', { name: 'Hold Call' })).toBeVisible()

  const choose = async () => {
    await other.getByRole('button', { name: /^Switch PBX/ }).click()
    await other.getByRole('option', { name: 'Müller Orthodontics' }).click()
  }
  await choose()
  await other.getByRole('button', { name: 'Dismiss' }).click()
  await page.getByRole('button', { name: 'End Call' }).click()
  await expect(page.getByRole('button', { name: 'Hold Call' })).toHaveCount(0)
  await choose()
  await expect(other.getByRole('button', { name: 'Ok' })).toBeVisible()
})
