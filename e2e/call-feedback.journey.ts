import { expect, test } from './phone-fixtures'

test.use({ build: 'release' })

test('a user rates the audio of a call, and the focus returns to where it was', async ({
  openDesk,
  service,
}) => {
  const { page } = await openDesk('anna', 500)
  const caller = service.pbx.getExternalPhone('+12025550101', 'Maria Lopez')
  const completeCall = async () => {
    await page.evaluate(() => (Math.random = () => 0))
    const response = caller.call('anna')
    await page.getByRole('button', { name: 'Accept Call' }).click()
    await response
    caller.hangUp()
    await expect(page.getByText('Rate your call audio').first()).toBeVisible()
  }
  const readLog = () =>
    [...service.cloudLog.streams.values()]
      .flat()
      .join('\n')
      .match(/call_fb_\w+/g)

  await completeCall()
  await page.getByRole('button', { name: 'Poor call quality' }).click()
  for (const name of ['There was echo', 'Sound was delayed']) await page.getByText(name).click()
  await page.getByRole('button', { name: 'Submit Feedback' }).click()
  await expect
    .poll(readLog, { timeout: 30_000 })
    .toEqual(['call_fb_displayed', 'call_fb_thumbs_down', 'call_fb_echo', 'call_fb_sound_delayed'])

  const search = page.getByPlaceholder('Search a name or number')
  await completeCall()
  await search.focus()
  await page.getByRole('button', { name: 'Good call quality' }).press('Enter')
  await expect(page.getByText('Thanks!')).toBeVisible()
  await expect(page.getByText('Thanks!')).toBeHidden()
  await expect(search).toBeFocused()
})
