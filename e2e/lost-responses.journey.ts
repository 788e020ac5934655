/*
 * Drops the response to a request that the service has carried out, then checks that the page
 * still confirms success and the service holds the expected result. CREATIONS and CHANGES hold the
 * cases as data, and a loop after each turns its entries into tests with the same order: sign in,
 * arm the fault for the route, act in the page, wait for the confirmation, read the records. The
 * confirmation must come first, because reading the records does not wait. Two further tests cover
 * regenerated keys and a long session with many losses.
 */
import type { Page } from '@playwright/test'
import agentStatuses from '../local-service/records/agent-statuses'
import allUsers from '../local-service/records/all-users'
import devices from '../local-service/records/devices'
import extensions from '../local-service/records/extensions'
import faxes from '../local-service/records/faxes'
import hotelRooms from '../local-service/records/hotel-rooms'
import integrations from '../local-service/records/integrations'
import locations from '../local-service/records/locations'
import messageSnippets from '../local-service/records/message-snippets'
import messageThreads from '../local-service/records/message-threads'
import playlists from '../local-service/records/playlists'
import schedules from '../local-service/records/schedules'
import soundClips from '../local-service/records/sound-clips'
import messageGroupStore from '../local-service/records/texts/groups'
import wakeupCalls from '../local-service/records/wakeup-calls'
import type { RouteName } from '../local-service/route-table'
import { createHotelRoomExtension } from '../local-service/seed'
import type { LocalService } from '../local-service/service'
import { RoomStatus } from '../renderer/core/service/hotels'
import { openSignedIn } from '../stage/signed-in-page'
import { selectExampleWakeupTime } from '../stage/wakeup-time'
import { expect, test } from './fixtures'

/**
 * Describes one test as data. The create function has to send a request to the given route, since
 * the fault is armed for that route alone.
 */
interface Creation {
  record: string
  username: string
  address: string
  route: RouteName
  create: (page: Page) => Promise<void>
  /** Waits until the page shows that the record exists. */
  expectSuccess: (page: Page) => Promise<void>
  /**
   * Counts the records that carry the values entered by create, so that records present from the
   * start do not add to the result.
   */
  count: (service: LocalService) => number
}

const OMAR = '+12025560003'
/**
 * Has no country code, unlike the number above. countTexts compares the ends of numbers, so a
 * stored number with a country code still matches.
 */
const NEW_PATIENT = '2025550199'

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).press('Enter')
/**
 * Dialogs can be stacked, and the last one in the page is taken as the one to fill in.
 */
const fill = (page: Page, name: string, text: string) =>
  page.getByRole('dialog').last().getByRole('textbox', { name, exact: true }).fill(text)
/**
 * The name of the option is matched as a part of its text, so the first of several matches is
 * taken.
 */
const selectOption = async (page: Page, name: string, option: string) => {
  await page.getByRole('combobox', { name, exact: true }).click()
  await page.getByRole('option', { name: option }).first().click()
}
/**
 * Returns a function of the page, so a call with the expected text can stand directly as the
 * expectSuccess of an entry. Filtering by text passes over other status elements.
 */
const expectToast = (text: string) => (page: Page) =>
  expect(page.getByRole('status').filter({ hasText: text })).toBeVisible()
/**
 * Messages from all threads with the number are put together first. A repeated text is thus
 * counted even if it started a second thread.
 */
const countTexts = (service: LocalService, number: string, body: string) =>
  service
    .get(messageThreads)
    .collection.all.filter(thread => thread.external_phone_number.endsWith(number))
    .flatMap(({ messages }) => messages)
    .filter(message => message.body === body).length

const CREATIONS: Creation[] = [
  {
    record: 'text',
    username: 'anna',
    address: '/messaging',
    route: 'POST /messages/',
    // The text contains a line break, which fill can insert directly. The Enter key then sends the
    // text instead of adding another line.
    create: async page => {
      await page.getByRole('main').getByRole('button', { name: 'Omar Haddad', exact: true }).click()
      const input = page.getByRole('textbox', { name: 'Message Omar Haddad' })
      await input.fill('See you\nat nine.')
      await input.press('Enter')
    },
    // A text has no toast. It counts as confirmed once it is listed as the user's own and neither
    // the upload notice nor the offer to retry is visible.
    expectSuccess: async page => {
      const sent = page.getByRole('main').getByRole('listitem').filter({ hasText: 'at nine.' })
      await expect(sent.last()).toContainText('You, ')
      await expect(page.getByText('Uploading...')).toBeHidden()
      await expect(page.getByRole('button', { name: 'Failed to upload. Retry?' })).toBeHidden()
    },
    // The service holds a carriage return and line feed where one line feed was entered, so a
    // comparison with the entered text would count 0.
    count: service => countTexts(service, OMAR, 'See you\r\nat nine.'),
  },
  {
    record: 'text to a new number',
    username: 'anna',
    address: '/calls',
    route: 'POST /messages/',
    create: async page => {
      await press(page, 'New Action')
      await page.getByRole('menuitem', { name: 'New Thread' }).click()
      const dialog = page.getByRole('dialog', { name: 'New Thread' })
      await dialog.getByRole('combobox', { name: 'Recipient name or number' }).fill(NEW_PATIENT)
      await dialog.getByRole('textbox', { name: 'Message' }).fill('Welcome')
      await dialog.getByRole('button', { name: 'Send', exact: true }).click()
    },
    expectSuccess: expectToast('Message sent'),
    count: service => countTexts(service, NEW_PATIENT, 'Welcome'),
  },
  {
    record: 'fax',
    username: 'anna',
    address: '/calls',
    route: 'POST /faxes/',
    create: async page => {
      await press(page, 'New Action')
      await page.getByRole('menuitem', { name: 'New Fax' }).click()
      const dialog = page.getByRole('dialog', { name: 'New Fax' })
      await dialog.getByRole('combobox', { name: 'From...' }).click()
      await page.getByRole('option').first().click()
      await dialog.getByRole('combobox', { name: 'Recipient name or number' }).fill(NEW_PATIENT)
      // The file is made in memory, so the test needs no document on disk.
      const letter = { name: 'letter.txt', mimeType: 'text/plain', buffer: Buffer.from('Hello') }
      await dialog.locator('input[type=file]').setInputFiles([letter])
      await dialog.getByRole('button', { name: 'Send', exact: true }).click()
    },
    expectSuccess: expectToast('Your fax has been added to the queue'),
    // This counts the uploads as a whole, so the service has to start without one for the expected
    // 1 to be right.
    count: service => service.get(faxes).uploads.length,
  },
  {
    record: 'location',
    username: 'anna',
    address: '/admin/locations',
    route: 'POST /app/v1/locations/',
    create: async page => {
      await press(page, 'Add Location')
      await fill(page, 'Name', 'Harbor Street')
      // Enter in the text field submits the form, so no button has to be pressed.
      await page.keyboard.press('Enter')
    },
    expectSuccess: expectToast('Location created'),
    count: service =>
      service.get(locations).collection.all.filter(({ name }) => name === 'Harbor Street').length,
  },
  {
    record: 'user',
    username: 'sofia',
    address: '/admin/users',
    route: 'POST /app/v2/users/',
    create: async page => {
      await press(page, 'Create new user')
      await fill(page, 'First Name', 'Ida')
      await fill(page, 'Last Name', 'Berg')
      await fill(page, 'Username', 'ida.berg')
      await page.keyboard.press('Enter')
    },
    expectSuccess: expectToast('User created'),
    count: service =>
      service
        .get(allUsers)
        .all()
        .filter(({ username }) => username === 'ida.berg').length,
  },
  {
    record: 'extension',
    username: 'anna',
    address: '/admin/extensions/ring-group/new',
    route: 'POST /app/v1/pbxes/{pbxId}/ring-groups/',
    create: async page => {
      await fill(page, 'Name', 'Evening')
      await press(page, 'Create Ring Group')
    },
    expectSuccess: expectToast('Ring group created'),
    count: service => service.get(extensions).collection.all.filter(({ name }) => name === 'Evening').length,
  },
  {
    record: 'phone',
    username: 'stella',
    address: '/admin/devices/new',
    route: 'POST /app/v1/pbxes/{pbxId}/devices/',
    create: async page => {
      await selectOption(page, 'Model', 'Desk 4')
      // The address differs from run to run, which is why the phone is later counted by its
      // station name.
      await press(page, 'Generate random MAC address')
      await selectOption(page, 'Assigned User', 'Otto Brandt')
      await fill(page, 'Station Name', 'Storeroom')
      await page.keyboard.press('Enter')
    },
    expectSuccess: expectToast('Device created'),
    count: service =>
      service.get(devices).collection.all.filter(({ station_label }) => station_label === 'Storeroom').length,
  },
  {
    record: 'switchboard',
    username: 'anna',
    address: '/admin/switchboards',
    route: 'POST /app/v1/pbxes/{pbxId}/extensions/',
    // A switchboard is created through the route for extensions and is therefore counted among the
    // extensions, like the ring group above.
    create: async page => {
      await press(page, 'New Switchboard')
      await fill(page, 'Name', 'Weekend')
      await fill(page, 'Number', '750')
      await page.keyboard.press('Enter')
    },
    // Here the page confirms by showing the new switchboard, whose flow is still empty, instead of
    // a toast.
    expectSuccess: page => expect(page.getByText('No flow configured yet')).toBeVisible(),
    count: service => service.get(extensions).collection.all.filter(({ name }) => name === 'Weekend').length,
  },
  {
    record: 'schedule',
    username: 'sofia',
    address: '/admin/schedules',
    route: 'POST /assets/v1/schedules',
    create: async page => {
      await press(page, 'New Schedule')
      await fill(page, 'Name', 'Summer')
      await page.keyboard.press('Enter')
    },
    expectSuccess: expectToast('Schedule created'),
    count: service =>
      service
        .get(schedules)
        .getSchedules()
        .filter(({ name }) => name === 'Summer').length,
  },
  {
    record: 'closure of a schedule',
    username: 'sofia',
    address: '/admin/schedules',
    route: 'POST /assets/v1/schedules/{id}/events',
    create: async page => {
      // The schedule is opened first, since the closure is added to it and not to the list of
      // schedules.
      await page.getByRole('link', { name: 'Office hours' }).press('Enter')
      await press(page, 'Add Override')
      await fill(page, 'Name', 'Inventory')
      await page.keyboard.press('Enter')
    },
    expectSuccess: expectToast('Override created'),
    // The closure is stored as an event of the schedule, with the entered name as its summary.
    count: service =>
      service
        .get(schedules)
        .readEvents('Office hours')
        .filter(({ summary }) => summary === 'Inventory').length,
  },
  {
    record: 'sound clip',
    username: 'anna',
    address: '/admin/sound-clips/new',
    route: 'POST /app/v1/sound-clips/',
    create: async page => {
      await fill(page, 'Name', 'Storm')
      // The path is relative to the directory from which the tests are run.
      await page.locator('input[type=file]').setInputFiles('assets/sample-recording.mp3')
      await press(page, 'Upload Sound Clip')
    },
    expectSuccess: expectToast('Sound clip created successfully.'),
    count: service => service.get(soundClips).collection.all.filter(({ name }) => name === 'Storm').length,
  },
  {
    record: 'audio track',
    username: 'anna',
    address: '/admin/music-on-hold',
    route: 'POST /app/v1/pbxes/{pbxId}/audio-tracks/',
    create: async page => {
      await press(page, 'Audio Tracks')
      await press(page, 'Upload Music')
      await page.locator('input[type=file]').setInputFiles('assets/sample-recording.mp3')
      // The page fills in the track name from the file name. Waiting for that value keeps it from
      // replacing the name entered next.
      await expect(page.getByRole('textbox', { name: 'Track Name' })).toHaveValue('sample-recording')
      await fill(page, 'Track Name', 'Harp')
      await press(page, 'Upload')
    },
    expectSuccess: page => expect(page.getByRole('listitem').filter({ hasText: 'Harp' })).toBeVisible(),
    count: service => service.get(playlists).tracks.all.filter(({ name }) => name === 'Harp').length,
  },
  {
    record: 'snippet',
    username: 'anna',
    address: '/settings/snippets',
    route: 'POST /message-snippets/',
    create: async page => {
      await press(page, 'New')
      await page.getByRole('textbox', { name: 'Shortcut' }).fill('open')
      await page.getByRole('textbox', { name: 'Body' }).fill('We are open.')
      await press(page, 'Save')
    },
    expectSuccess: async page => {
      // The snippet is looked for under Personal, so this part of the page has to be shown first.
      await page.getByText('Personal', { exact: true }).click()
      await expect(page.getByRole('button', { name: 'Edit snippet #open' })).toBeVisible()
    },
    // The shortcut is entered as open, but stored and shown with a leading number sign, so that
    // form is counted.
    count: service =>
      service.get(messageSnippets).collection.all.filter(({ name }) => name === '#open').length,
  },
  {
    record: 'agent status',
    username: 'anna',
    address: '/settings/call_center',
    route: 'POST /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses',
    create: async page => {
      // Agent mode is switched on before a status is added. That request goes unharmed if it uses
      // another route, because the fault matches the route of the entry.
      await page.getByRole('switch', { name: 'Enable Agent Mode' }).press('Space')
      await press(page, 'New Status')
      await fill(page, 'Status Name', 'Meeting')
      await fill(page, 'Description', 'With the team')
      await page.keyboard.press('Enter')
    },
    expectSuccess: expectToast('Status created successfully'),
    count: service =>
      service.get(agentStatuses).collection.all.filter(({ name }) => name === 'Meeting').length,
  },
  {
    record: 'member of a message group',
    username: 'anna',
    address: '/admin/messaging-groups/1',
    route: 'POST /app/v1/message-group-members/',
    create: page => press(page, 'Add member: Front desk'),
    expectSuccess: expectToast('Member added'),
    count: service => {
      // A missing group gives an empty list and thus a count of 0, so the test fails on the count
      // and not on an undefined value.
      const members = service.get(messageGroupStore).collection.all.find(({ id }) => id === 1)?.members ?? []
      return members.filter(({ extension_id }) => extension_id === 1004).length
    },
  },
  {
    record: 'wake-up call',
    username: 'felix',
    address: '/hotels/wakeup',
    route: 'POST /hotels/v1/pbxes/{pbx_uuid}/wakeup-calls',
    create: async page => {
      await page.getByRole('checkbox', { name: 'Select room 110' }).check()
      await selectExampleWakeupTime(page)
      // The call is first gathered as a pending change and then applied, so both buttons have to
      // be pressed in this order.
      await press(page, 'Add to pending changes')
      await press(page, 'Apply Changes')
    },
    expectSuccess: expectToast('1 wake-up call scheduled'),
    // Index 9 belongs to room 110, just as index 1 belongs to room 102 further down. Calls whose
    // time has passed are left out.
    count: service =>
      service
        .get(wakeupCalls)
        .all.filter(
          ({ extension_uuid, wuc_timestamp }) =>
            extension_uuid === createHotelRoomExtension(9).uuid && Date.parse(wuc_timestamp) > Date.now(),
        ).length,
  },
]

for (const { record, username, address, route, create, expectSuccess, count } of CREATIONS) {
  test(`the ${record} is created once although the response was lost, and the page confirms it`, async ({
    context,
    service,
  }) => {
    const page = await openSignedIn(context, service, username, address)
    // The fault is armed after the page has been opened and before the form is sent, so it meets
    // the creation.
    service.faults.loseResponse({ route })
    await create(page)
    await expectSuccess(page)
    // The first request was carried out although its response was lost. A count of 2 would mean
    // that the repeated one was saved as another record, and 0 that the page confirmed something
    // that was not saved.
    expect(count(service)).toBe(1)
  })
}

/**
 * The change function also receives the service, so that it can prepare records before it acts.
 * The result is a yes or no instead of a count, because repeating a change to an existing record
 * leaves the same state.
 */
interface Change extends Omit<Creation, 'create' | 'count'> {
  change: (page: Page, service: LocalService) => Promise<void>
  isStored: (service: LocalService) => boolean
}

/**
 * Faxes and voicemails share these steps, as both pages list their records and offer the button
 * once one is open.
 */
const openFirstRecordAndMarkAsUnread = async (page: Page) => {
  await page.getByRole('main').getByRole('listitem').first().click()
  await page.getByRole('main').getByRole('button', { name: 'Mark as unread' }).click()
}
/**
 * This confirmation is read from the first polite live region, which announces it to screen
 * readers, and not from a toast.
 */
const expectMarkedAsUnread = (page: Page) =>
  expect(page.locator('[aria-live="polite"]').first()).toContainText('Marked as unread')
/** Returns whether the service has responded to the repeated request. */
const isMarkedAsUnread = ({ requests }: LocalService, path: string) =>
  [200, 204].includes(
    requests.findLast(request => request.path.startsWith(path) && request.path.endsWith('/mark-as-unread/'))
      ?.status ?? 0,
  )
/**
 * The name pattern chooses between the voicemails and the wake-up calls of room 102. The search is
 * limited to the list item that contains the button of this room, as other rooms can have buttons
 * with the same name. A second button then confirms the clearing.
 */
const clearRoomList = async (page: Page, name: RegExp) => {
  const openRoom = page.getByRole('button', { name: 'Open room 102', exact: true })
  await page.getByRole('listitem').filter({ has: openRoom }).getByRole('button', { name }).click()
  await press(page, 'Clear All?')
}

const CHANGES: Change[] = [
  {
    record: 'status of a hotel room',
    username: 'felix',
    address: '/hotels',
    route: 'PATCH /hotels/v1/rooms/{extension_uuid}',
    change: async page => {
      await press(page, 'Open room 102')
      await press(page, 'Clean')
    },
    expectSuccess: expectToast('Room status updated'),
    isStored: service => service.get(hotelRooms).getStatus('102') === RoomStatus.Clean,
  },
  {
    record: 'name of a line',
    username: 'anna',
    address: '/admin/extensions/line/1001',
    route: 'PATCH /app/v1/extensions/{id}/',
    change: async page => {
      await fill(page, 'Name', 'Reception')
      await page.keyboard.press('Enter')
    },
    expectSuccess: expectToast('Line updated'),
    isStored: service => service.get(extensions).collection.all.some(({ name }) => name === 'Reception'),
  },
  {
    record: 'mark of an unread fax',
    username: 'anna',
    address: '/faxes',
    route: 'PUT /faxes/{id}/mark-as-unread/',
    change: openFirstRecordAndMarkAsUnread,
    expectSuccess: expectMarkedAsUnread,
    // The last matching request decides: 200 or 204 counts as done. Without such a request the
    // status falls back to 0, and the check fails.
    isStored: service => isMarkedAsUnread(service, '/faxes/'),
  },
  {
    record: 'mark of an unread voicemail',
    username: 'anna',
    address: '/voicemails',
    route: 'PUT /voicemails/{id}/mark-as-unread/',
    change: openFirstRecordAndMarkAsUnread,
    expectSuccess: expectMarkedAsUnread,
    isStored: service => isMarkedAsUnread(service, '/voicemails/'),
  },
  {
    record: 'transport of several phones',
    username: 'anna',
    address: '/admin/devices',
    route: 'PATCH /app/v1/pbxes/{pbxId}/devices/mass-edit/',
    change: async page => {
      // The pattern leaves out a box named Select all, which would tick more than two phones. The
      // labels further down contain the number 2 and match just with two boxes ticked.
      const boxes = page.getByRole('checkbox', { name: /^Select (?!all)/ })
      await boxes.first().check()
      await boxes.nth(1).check()
      await press(page, 'Actions (2 selected)')
      await page.getByRole('menuitem', { name: 'Mass Edit (2)' }).press('Enter')
      await selectOption(page, 'Transport', 'TCP')
      await selectOption(page, 'Server Group Host', 'Primary')
      await press(page, 'Save 2 devices')
    },
    expectSuccess: page => expect(page.getByRole('dialog', { name: 'Mass Edit Devices' })).toBeHidden(),
    // At least 2 are required, not exactly 2, because other phones may use TCP as well.
    isStored: service =>
      service.get(devices).collection.all.filter(({ transport }) => transport === 'TCP').length >= 2,
  },
  {
    record: 'clearing of the wake-up calls of a hotel room',
    username: 'felix',
    address: '/hotels',
    route: 'DELETE /hotels/v1/pbxes/{pbx_uuid}/wakeup-calls',
    change: page => clearRoomList(page, /wake-up/),
    expectSuccess: expectToast('1 wake-up canceled'),
    // The map is expected to have no entry for a room without calls, so undefined stands for an
    // empty list. Index 1 is room 102.
    isStored: service =>
      service.get(wakeupCalls).countByRoom().get(createHotelRoomExtension(1).uuid) === undefined,
  },
  {
    record: 'clearing of the voicemails of a hotel room',
    username: 'felix',
    address: '/hotels',
    route: 'POST /app/v1/voicemails/hospitality/clear/',
    change: (page, service) => {
      // Two voicemails are left first, so there is something to clear and the toast can name the
      // number 2.
      service.get(hotelRooms).leaveVoicemail('102')
      service.get(hotelRooms).leaveVoicemail('102')
      return clearRoomList(page, /voicemail/)
    },
    expectSuccess: expectToast('2 voicemails cleared'),
    // A repeated request would also delete a voicemail that has arrived since the first one.
    isStored: service =>
      service.requests.filter(({ path }) => path === '/app/v1/voicemails/hospitality/clear/').length === 1,
  },
  {
    record: 'deletion of a fax',
    username: 'anna',
    address: '/faxes',
    route: 'DELETE /faxes/{id}/',
    change: async page => {
      await page.getByRole('main').getByRole('listitem').first().click()
      await page
        .getByRole('button', { name: /^Delete/ })
        .first()
        .click()
      // The first button just opens the confirmation. Searching inside the alert dialog keeps the
      // two delete buttons apart.
      await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
    },
    expectSuccess: expectToast('Fax deleted successfully'),
    // The repeated request no longer finds the fax.
    isStored: service =>
      service.requests.some(({ path, status }) => path.startsWith('/faxes/') && status === 404),
  },
]

for (const { record, username, address, route, change, expectSuccess, isStored } of CHANGES) {
  test(`the ${record} is confirmed although the response was lost`, async ({ context, service }) => {
    const page = await openSignedIn(context, service, username, address)
    service.faults.loseResponse({ route })
    await change(page, service)
    await expectSuccess(page)
    // Reading the service at once is enough, since the page has already confirmed the change.
    expect(isStored(service)).toBe(true)
  })
}

test('after a lost response the page shows the new keys, not those that no longer work', async ({
  context,
  service,
}) => {
  const page = await openSignedIn(context, service, 'ruth', '/admin/api-access')
  const { keys } = service.get(integrations)
  // The first entry of the map gives the PBX and its present key, noted before the regeneration.
  // The defaults satisfy the types if the map is empty.
  const [pbxId = 0, previousKey] = [...keys][0] ?? []
  const admin = page.getByRole('dialog', { name: 'Admin' })
  await expect(admin).toContainText(previousKey?.token ?? '')
  service.faults.loseResponse({ route: 'POST /app/v1/pbxes/{pbxId}/integration-auth-keys/regenerate/' })
  await press(page, 'Regenerate')
  await press(page, 'Proceed')
  await expect(admin).not.toContainText(previousKey?.token ?? '')
  // The key is looked up after the change. If the repeated request has generated another one, the
  // page has to show that latest key.
  await expect(admin).toContainText(keys.get(pbxId)?.token ?? '-')
  await expect(admin.getByRole('alert').filter({ hasText: 'Failed' })).toBeHidden()
})

test('a user stays signed in for ten hours while responses are lost', async ({ context, service }) => {
  // The many rounds may need more real time than the usual limit, so this test gets 300 seconds.
  test.setTimeout(300_000)
  const rounds = 60
  // Sixty rounds of 10 minutes make 600 minutes, the ten hours of the test.
  const tokenLifeMs = 10 * 60_000
  const refreshRoute = 'POST /api/token/refresh/'
  await context.clock.install()
  const page = await openSignedIn(context, service, 'anna')
  // The page has finished loading before the faults are armed, so the first requests are not
  // counted.
  await expect(page.getByRole('heading', { name: 'Calls' })).toBeFocused()
  for (let count = 1; count <= rounds; count++) {
    // The skipped numbers grow from 100 to 6000, which spreads the losses over the session instead
    // of placing them at its start.
    service.faults.loseResponse({ skip: 100 * count })
    // Every hundredth response is rarely one to a token refresh, so some responses to refreshes are lost in addition.
    service.faults.loseResponse({ route: refreshRoute, skip: 5 * count })
  }
  // Time jumps in one go here, so a timer that repeats fires at most once per jump. The service is
  // moved first, so the page meets an expired token when its timers run.
  const passTime = async (milliseconds: number) => {
    service.faults.clockSkewMs += milliseconds
    await page.clock.fastForward(milliseconds)
  }
  for (let round = 0; round < rounds; round++) {
    // Noted before time passes, so the slice below contains just the requests of this round.
    const { length } = service.requests
    await passTime(tokenLifeMs)
    // The old token has expired, so a successful request proves that it was refreshed.
    await expect(async () => {
      // Another 2 seconds pass with each attempt, so delays before repeated requests can run out.
      // The session thus lasts slightly longer than ten hours.
      await passTime(2_000)
      const laterRequests = service.requests.slice(length)
      // A successful refresh alone is not enough. The route ends with the path of a refresh
      // request, which is how those requests are left out.
      expect(laterRequests.some(({ path, status }) => status === 200 && !refreshRoute.endsWith(path))).toBe(
        true,
      )
    }).toPass({ intervals: [100] })
  }
  // After the last round the page must still load data that it has not shown before, and no alert
  // dialog may have come up.
  await page.getByRole('navigation').getByRole('button', { name: 'Missed Calls' }).click()
  await expect(page.getByRole('main').getByRole('table')).toContainText('Open')
  await expect(page.getByRole('alertdialog')).toBeHidden()
})
