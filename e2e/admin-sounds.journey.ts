import { readFileSync, writeFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import soundClips from '../local-service/records/sound-clips'
import { signIn } from '../stage/signed-in-page'
import { findAccessibilityFaults, findLowContrastTexts } from './accessibility'
import { expect, test } from './fixtures'

const MEGABYTE = 1024 * 1024
const SONG = readFileSync('assets/sample-recording.mp3')

/** Creates a file of this size by repeating the same recording. */
function createSong(name: string, megabytes: number): string {
  const path = test.info().outputPath(name)
  writeFileSync(path, Buffer.alloc(megabytes * MEGABYTE, SONG))
  return path
}

const getParts = (page: Page) => {
  const admin = page.getByRole('dialog', { name: 'Admin' })
  return {
    admin,
    row: (name: string) => admin.getByRole('row').filter({ hasText: name }),
    link: (name: string) => admin.getByRole('link', { name, exact: true }),
    button: (name: string) => page.getByRole('button', { name, exact: true }),
    heading: (name: string) => admin.getByRole('heading', { name, exact: true }),
    dialog: (name: string) => page.getByRole('dialog', { name, exact: true }),
    toast: (text: string) => page.getByRole('status').filter({ hasText: text }),
    isPlaying: () =>
      page.evaluate(() => [...document.querySelectorAll('audio')].some(({ currentTime }) => currentTime > 0)),
  }
}

test('a large audio file is uploaded over a slow connection, added to a new playlist and played', async ({
  page,
  service,
}) => {
  await page.goto('/login?returnUrl=/admin/music-on-hold')
  await signIn(page, service, 'anna')
  const { admin, row, link, button, heading, dialog, isPlaying } = getParts(page)
  await button('+ Create Playlist').press('Enter')
  await expect(dialog('New Playlist').getByRole('textbox', { name: 'Name' })).toBeFocused()
  await page.keyboard.type('Summer')
  await page.keyboard.press('Enter')
  await expect(row('Summer')).toContainText('0 tracks')
  await expect(dialog('New Playlist')).toHaveCount(0)

  await button('Audio Tracks').press('Enter')
  const library = dialog('Audio Tracks')
  await expect(library.getByRole('button', { name: 'Upload Music' })).toBeFocused()
  await page.keyboard.press('Enter')
  const file = library.locator('input[type=file]')
  await file.setInputFiles(createSong('Long.mp3', 26))
  await expect(library).toContainText('File exceeds 25 MB limit (26.0 MB).')
  await file.setInputFiles(createSong('Sun.of.May.MP3', 24))
  await expect(library.getByRole('textbox', { name: 'Track Name' })).toHaveValue('Sun.of.May')
  const line = await page.context().newCDPSession(page)
  const throttle = (uploadThroughput: number) =>
    line.send('Network.emulateNetworkConditions', {
      offline: false,
      latency: 0,
      downloadThroughput: -1,
      uploadThroughput,
    })
  await throttle(12 * MEGABYTE)
  await library.getByRole('button', { name: 'Upload', exact: true }).press('Enter')
  const progress = library.getByRole('progressbar', { name: 'Uploading...' })
  await expect.poll(() => progress.evaluate(bar => Reflect.get(bar, 'position'))).toBeGreaterThan(0)
  await expect(library.getByRole('button', { name: 'Close' }).last()).toBeDisabled()
  await expect(library.getByRole('listitem').filter({ hasText: 'Sun.of.May' })).toBeVisible()
  await throttle(-1)
  await expect(library.getByRole('button', { name: 'Upload Music' })).toBeFocused()
  await page.keyboard.press('Escape')

  await link('Summer').press('Enter')
  await button('Manage Tracks').press('Enter')
  const tracksDialog = dialog('Manage Tracks')
  // The dialog moves the focus when it opens. A key pressed earlier could reach the wrong button.
  await expect(tracksDialog.locator(':focus')).toHaveCount(1)
  await tracksDialog.getByRole('button', { name: 'Add Sun.of.May' }).press('Enter')
  await expect(tracksDialog.getByRole('button', { name: 'Remove Sun.of.May' })).toBeFocused()
  await tracksDialog.getByRole('button', { name: 'Done' }).press('Enter')
  await expect(tracksDialog).toHaveCount(0)
  await expect(heading('Audio Tracks (1)')).toBeVisible()
  await admin.getByRole('button', { name: 'Play: Sun.of.May', exact: true }).press('Enter')
  await expect.poll(isPlaying).toBe(true)
  await expect(button('Close preview: Sun.of.May')).toBeFocused()
})

test('System Settings shows the new default playlist, and a failed change restores the previous one', async ({
  page,
  service,
}) => {
  await page.goto('/login?returnUrl=/admin/system-settings')
  await signIn(page, service, 'anna')
  const { admin, row, link, button, toast } = getParts(page)
  const getDefaultSwitch = (name: string) => admin.getByRole('switch', { name: `Default: ${name}` })
  const holdMusic = admin.getByRole('combobox', { name: 'Hold Music' })
  await admin.getByRole('tab', { name: 'Defaults' }).click()
  await expect(holdMusic).toHaveValue('Waiting room')

  await link('Music on Hold').click()
  await expect(getDefaultSwitch('Waiting room')).toBeChecked()
  expect(await findAccessibilityFaults(page)).toEqual([])
  expect(await findLowContrastTexts(page)).toEqual([])
  // This playlist has no tracks.
  await expect(row('Offers of the season')).toContainText('Not playable')
  await expect(getDefaultSwitch('Offers of the season')).toBeDisabled()
  await getDefaultSwitch('Dental radio').press('Space')
  await expect(getDefaultSwitch('Waiting room')).not.toBeChecked()
  await link('System Settings').click()
  await admin.getByRole('tab', { name: 'Defaults' }).click()
  await expect(holdMusic).toHaveValue('Dental radio')
  await link('Music on Hold').click()

  // The renamed playlist is still a stream.
  await link('Dental radio').press('Enter')
  await button('Edit Playlist').press('Enter')
  await page.getByRole('textbox', { name: 'Name' }).fill('Radio')
  await page.keyboard.press('Enter')
  await expect(admin.getByRole('heading', { name: 'Radio' })).toBeVisible()
  await expect(admin).toContainText('Streaming')
  await link('← Back to list').press('Enter')

  await page.context().setOffline(true)
  await getDefaultSwitch('Waiting room').press('Space')
  await expect(toast('Failed to set default playlist')).toBeVisible()
  await expect(getDefaultSwitch('Radio')).toBeChecked()
  await page.context().setOffline(false)

  await button('Delete playlist "Radio"').press('Enter')
  const question = page.getByRole('alertdialog', { name: 'Delete playlist?' })
  await expect(question).toContainText('fall back to the system default')
  await question.getByRole('button', { name: 'Delete' }).click()
  await expect(getDefaultSwitch('Classical')).toBeChecked()
})

test('a sound clip gets an unused feature code and a new recording, and cannot be deleted while in use', async ({
  page,
  service,
}) => {
  await page.goto('/login?returnUrl=/admin/sound-clips')
  await signIn(page, service, 'anna')
  const { admin, row, link, button, heading, toast, isPlaying } = getParts(page)
  const code = admin.getByRole('combobox', { name: 'Feature Code' })
  const name = admin.getByRole('textbox', { name: 'Name' })
  const file = admin.locator('input[type=file]')
  await button('+ New Sound Clip').press('Enter')
  await button('Upload Sound Clip').press('Enter')
  await expect(name).toBeFocused()
  await expect(name).toHaveAccessibleErrorMessage('Name is required.')
  await expect(admin).toContainText('An audio file is required.')
  expect(await findAccessibilityFaults(page)).toEqual([])
  await page.keyboard.type('Storm')
  await code.press('Enter')
  await expect(page.getByRole('option', { name: '*100 (taken by Welcome)' })).toBeDisabled()
  await page.getByRole('option', { name: '*103' }).click()
  await file.setInputFiles({ name: 'notes.txt', mimeType: 'text/plain', buffer: SONG })
  await expect(admin).toContainText('Unsupported file type.')
  await file.setInputFiles({ name: 'storm.mp3', mimeType: 'audio/mpeg', buffer: SONG })
  await button('Upload Sound Clip').press('Enter')
  await expect(toast('Sound clip created successfully.')).toBeVisible()
  await expect(row('Storm')).toContainText('*103')

  // Another administrator assigns the same code at the same time.
  await link('Holiday greeting').press('Enter')
  const { collection } = service.get(soundClips)
  const storm = collection.all.find(clip => clip.name === 'Storm')
  await code.press('Enter')
  await expect(page.getByRole('option', { name: '*103 (taken by Storm)' })).toBeDisabled()
  await page.getByRole('option', { name: '*104' }).click()
  if (storm) storm.feature_code = 104
  await button('Save Changes').press('Enter')
  await expect(admin.getByRole('alert')).toContainText('*104 is already taken by "Storm".')
  await expect(code).toHaveText('*104 (taken by Storm)')
  await button('Cancel').press('Enter')
  await button('Discard changes').press('Enter')

  await link('Storm').press('Enter')
  await expect(heading('Edit Sound Clip')).toBeVisible()
  await button('Play Current Audio').press('Enter')
  await expect.poll(isPlaying).toBe(true)
  const before = storm?.file_name
  await file.setInputFiles({ name: 'greeting.m4a', mimeType: 'audio/mp4', buffer: SONG })
  await expect(admin).toContainText('Unsupported file type.')
  await button('Save Changes').press('Enter')
  await expect(button('Replace Audio File')).toBeFocused()
  await expect(admin).toContainText('greeting.m4a')
  await file.setInputFiles('assets/connected.wav')
  await button('Save Changes').press('Enter')
  await expect(toast('Sound clip updated successfully.')).toBeVisible()
  expect(storm?.file_name).not.toBe(before)

  const remove = async (clip: string) => {
    await button(`Actions: ${clip}`).press('Enter')
    await page.getByRole('menuitem', { name: 'Delete' }).click()
    await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
  }
  await remove('Welcome')
  await expect(toast('Failed to delete sound clip.')).toContainText('still played by the switchboard')
  await expect(button('Actions: Welcome')).toBeFocused()
  await remove('Storm')
  await expect(link('Storm')).toHaveCount(0)
  await expect(link('Welcome')).toBeFocused()
})

test('switching the PBX leaves the page of a playlist or sound clip, and discards its unsaved changes', async ({
  page,
  service,
}) => {
  await page.goto('/login?returnUrl=/admin/music-on-hold/15')
  await signIn(page, service, 'grace')
  await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
  const { admin, link, button, heading } = getParts(page)
  const switchTo = async (name: string) => {
    await admin.getByRole('button', { name: /^Switch PBX/ }).press('Enter')
    await page.getByRole('option', { name }).click()
    await button('Ok').click()
  }
  await expect(heading('Audio Tracks (1)')).toBeVisible()
  await switchTo('Lakeside Laboratory')
  await expect(heading('System Playlists')).toBeVisible()
  await expect(heading('My Playlists')).toHaveCount(0)

  await link('Sound Clips').click()
  await expect(admin).toContainText('No sound clips found')
  await switchTo('Lakeside Clinics')
  await expect(admin).toContainText('1—25 of 500')
  await link('Announcement 1').press('Enter')
  await admin.getByRole('textbox', { name: 'Name' }).fill('Of the clinics')
  await switchTo('Lakeside Laboratory')
  await button('Discard changes').press('Enter')
  await expect(admin).toContainText('No sound clips found')
  await page.goto('/admin/sound-clips/1001')
  await expect(admin).toContainText('Sound clip not found.')
})
