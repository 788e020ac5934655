/*
 * Plays and downloads recordings on the player page of the kit. Position and pause state are read
 * from the audio element itself, while the buttons show what the user sees, so both have to agree.
 * The steps of the first test build on each other: the position, the muting and the pause left by
 * one step are the starting point of the next.
 */
import { expect, test } from './fixtures'

test.use({ build: 'kit' })

test('a recording is played by mouse and by keyboard, and the chosen speed survives a reload', async ({
  page,
}) => {
  await page.goto('/kit/players')
  const player = page.getByRole('figure').filter({ hasText: 'driven' })
  const button = (name: string) => player.getByRole('button', { name, exact: true })
  const slider = player.getByRole('slider', { name: 'Playback position' })
  const position = () => player.locator('audio').evaluate((audio: HTMLAudioElement) => audio.currentTime)
  const isPaused = () => player.locator('audio').evaluate((audio: HTMLAudioElement) => audio.paused)
  await expect(slider).toHaveAttribute('aria-valuetext', '0:00 of 1:30')
  await expect(page.locator('[aria-valuetext="1:05 of 1:30"]')).toBeAttached()

  // After a mouse click on a button, Space plays or pauses. On a button focused by keyboard, it presses the button.
  await button('Play').click()
  await expect(button('Pause')).toBeVisible()
  // In a text field, Space has to type a character and leave the playback alone.
  await player.getByRole('textbox', { name: 'Note' }).press('Space')
  await expect(player.getByRole('textbox')).toHaveValue(' ')
  expect(await isPaused()).toBe(false)
  await button('Pause').click()
  await button('Play').click()
  await page.keyboard.press('Space')
  await expect(button('Play')).toBeVisible()
  await button('Mute').focus()
  // Leaving the button and coming back makes the keyboard the source of its focus, unlike the
  // mouse clicks before.
  await page.keyboard.press('Tab')
  await page.keyboard.press('Shift+Tab')
  await page.keyboard.press('Space')
  await expect(button('Unmute')).toBeVisible()
  expect(await isPaused()).toBe(true)

  await button('Jump to Answer').click()
  // The recording is paused, so the position stands still and can be compared exactly.
  expect(await position()).toBe(12)
  // From 12, the arrow adds 10 to give 22 and Shift with the arrow takes off 3 to give 19. Control
  // with the arrow and the letter m leave the position alone.
  for (const [key, expected] of [
    ['ArrowRight', 22],
    ['Shift+ArrowLeft', 19],
    ['Control+ArrowLeft', 19],
    ['m', 19],
  ] as const) {
    await page.keyboard.press(key)
    expect(await position()).toBe(expected)
  }
  await expect(button('Mute')).toBeVisible()
  // On the slider itself the arrow moves by 1, from 19 to 20, not by 10.
  await slider.press('ArrowRight')
  expect(await position()).toBe(20)
  await slider.press('m')
  await expect(button('Unmute')).toBeVisible()

  // The button jumps to its position each time, not only on the first click.
  for (let press = 0; press < 2; press++) {
    await player.getByRole('button', { name: 'From 1:00' }).click()
    await expect.poll(position).toBeGreaterThan(60)
    // Playing to the end pauses the recording and returns it to 0, which sets up the second round.
    await slider.press('End')
    await expect.poll(isPaused).toBe(true)
    expect(await position()).toBe(0)
  }

  await button('Change Playback Speed').click()
  await expect(page.getByRole('menuitem')).toHaveText(['1.25x', '1.5x', '1.75x', '2.0x'])
  await page.getByRole('menuitem', { name: '1.5x' }).click()
  await page.reload()
  const rate = () =>
    page.locator('audio').evaluateAll(all => all.map(audio => (audio as HTMLAudioElement).playbackRate))
  await expect(slider).toBeVisible()
  await expect.poll(rate).toContain(1.5)
})

test('a recording is downloaded, and a failed download shows an error or opens a new tab', async ({
  page,
}) => {
  await page.goto('/kit/players')
  const button = page.getByRole('button', { name: 'Download Audio' })
  // The wait starts before the click, since an event that fires earlier would be missed.
  const download = page.waitForEvent('download')
  await button.click()
  expect((await download).suggestedFilename()).toMatch(/^voicemail/)

  await page.evaluate(() => {
    // Here an answer arrives, but with an error status. The rejected fetch further down stands for
    // no readable answer and leads to a new tab instead.
    window.fetch = async () => new Response('Request has expired', { status: 403 })
  })
  await button.click()
  await expect(page.getByRole('status').filter({ hasText: 'Something went wrong' })).toBeVisible()
  const tab = page.waitForEvent('popup')
  await page.evaluate(() => {
    window.fetch = () => Promise.reject(new TypeError('Failed to fetch'))
  })
  await button.click()
  expect(await tab).toBeDefined()
  expect(page.url()).toContain('/kit/players')
})
