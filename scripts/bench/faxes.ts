// A list of 5,000 faxes, and a new fax of 50 documents under a cover page.
import type { Locator, Page } from '@playwright/test'
import { signIn } from '../../stage/signed-in-page'
import { type BenchContext, type Measurement, median } from './stage'

/**
 * With nine rounds the median is the fifth value in order, so a few disturbed rounds don't decide
 * the result.
 */
const ROUNDS = 9
const FILES = 50
/**
 * With 50 files, 25 of these make 524,288 bytes for each file.
 */
const MEGA = 1024 * 1024
/** Scripts of the viewer and of the form, which a list does not need. */
const LATE_SCRIPTS = /pdf-document|\/viewer-|new-fax/

/**
 * The order matters: scripts and thumbnails are counted before the list is scrolled and the form
 * is opened, since both of these steps may load more.
 */
export async function measureFaxes({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext()
  try {
    const page = await context.newPage()
    const scripts: string[] = []
    const thumbnails: string[] = []
    // Registered before the navigation, so that the scripts of the first load are included.
    page.on('request', request => {
      if (request.resourceType() === 'script') scripts.push(request.url())
      // Only images from the origin of the file service count as thumbnails. Icons and other
      // pictures of the app itself come from elsewhere.
      if (request.resourceType() === 'image' && request.url().startsWith(service.files.origin)) {
        thumbnails.push(request.url())
      }
    })
    await page.goto(`${service.webUrl}/login?returnUrl=/faxes`)
    await signIn(page, service, 'jose')
    await page.getByRole('option', { name: 'Müller Orthodontics' }).click()
    await page.getByRole('main').getByRole('button', { name: 'All', exact: true }).click()
    await page.getByRole('main').getByRole('listitem').first().waitFor()
    // Gives scripts and thumbnails that are requested shortly after the first fax appears a second
    // to show up in the counts.
    await page.waitForTimeout(1_000)
    const early = scripts.filter(address => LATE_SCRIPTS.test(address)).length
    // Stores the number now, because the listener goes on adding to the array while the list
    // scrolls.
    const atFirst = thumbnails.length
    const scrolling = await scrollFaxList(page)
    const { listing, typing } = await fillForm(page)
    return [
      {
        label: 'a list of faxes, before one is opened or sent',
        value: `${early} scripts of the viewer and the form`,
        limit: 'none',
        isWithin: early === 0,
      },
      {
        label: 'scrolling through 5,000 faxes',
        value: `longest frame ${scrolling.toFixed(0)} ms, ${atFirst} thumbnails at first`,
        limit: '32 ms, those in sight',
        isWithin: scrolling <= 32 && atFirst <= 40,
      },
      {
        label: `${FILES} documents of 25 MB added to a fax`,
        value: `longest stall ${listing.toFixed(0)} ms`,
        limit: '50 ms',
        isWithin: listing <= 50,
      },
      {
        label: 'a letter of a cover page note',
        value: `${typing.toFixed(1)} ms`,
        limit: '16 ms',
        isWithin: typing <= 16,
      },
    ]
  } finally {
    await context.close()
  }
}

/** Scrolls the list of faxes while more of them load. Returns its longest frame in ms, as the median of all rounds. */
async function scrollFaxList(page: Page): Promise<number> {
  const list = page.getByRole('main').locator('[data-scrolling-list]')
  const longest: number[] = []
  for (let round = 0; round < ROUNDS; round++) {
    longest.push(
      await list.evaluate(async scroller => {
        let longestFrame = 0
        // The promise resolves with the timestamp that the browser passes to the frame callback,
        // so the first frame only sets the start for the differences below.
        let last = await new Promise(requestAnimationFrame)
        for (let frame = 0; frame < 60; frame++) {
          // A round moves the list by up to 60 × 150 = 9,000 pixels. The position isn't reset, so
          // the next round goes on from there and reaches faxes that haven't been shown yet.
          scroller.scrollTop += 150
          const now = await new Promise(requestAnimationFrame)
          // At 60 frames a second the distance is about 16.7 ms. One dropped frame makes it about
          // 33.3 ms, which is above the limit of 32 ms.
          longestFrame = Math.max(longestFrame, now - last)
          last = now
        }
        return longestFrame
      }),
    )
  }
  return median(longest)
}

/**
 * Opens the form anew for each round of adding files. The form of the last round stays open, and
 * the note is typed there with the 50 documents in place.
 */
async function fillForm(page: Page): Promise<{ listing: number; typing: number }> {
  const dialog = page.getByRole('dialog', { name: 'New Fax' })
  const stalls: number[] = []
  for (let round = 0; round < ROUNDS; round++) {
    // Closing the form discards the chosen files.
    if (round > 0) await page.keyboard.press('Escape')
    await page.getByRole('button', { name: 'New Action' }).click()
    await page.getByRole('menuitem', { name: 'New Fax' }).click()
    stalls.push(await addDocuments(dialog))
  }
  await dialog.getByText('Include Cover Page').click()
  return { listing: median(stalls), typing: await typeNote(dialog) }
}

/** Returns the longest time for which the page was blocked. */
function addDocuments(dialog: Locator): Promise<number> {
  // The function runs in the page and can't see the constants of this module, so the count and the
  // size are passed as an argument.
  return dialog.locator('input[type=file]').evaluate(
    async (input: HTMLInputElement, { count, size }) => {
      // A script can't construct a FileList, but a DataTransfer provides one that the input
      // accepts.
      const transfer = new DataTransfer()
      for (let index = 0; index < count; index++) {
        transfer.items.add(new File([new Uint8Array(size)], `${index}.pdf`, { type: 'application/pdf' }))
      }
      // Setting the files from a script fires no event, so the change event is dispatched by hand
      // below.
      input.files = transfer.files
      // Work that the preparation has left must not count.
      await new Promise(resolve => setTimeout(resolve, 200))
      let longest = 0
      let last = performance.now()
      // The listeners run before dispatchEvent returns. As the clock was read just before, their
      // work falls into the first turn of the loop.
      input.dispatchEvent(new Event('change', { bubbles: true }))
      for (let turn = 0; turn < 50; turn++) {
        // The timeout hands control back to the browser. If a task blocks the thread, the timer
        // fires late and the gap grows. Fifty turns also catch work that was put off to later
        // tasks.
        await new Promise(resolve => setTimeout(resolve))
        longest = Math.max(longest, performance.now() - last)
        last = performance.now()
      }
      return longest
    },
    { count: FILES, size: Math.floor((25 * MEGA) / FILES) },
  )
}

/** Returns the time from a key press until the browser has laid out the change. */
async function typeNote(dialog: Locator): Promise<number> {
  const note = dialog.getByRole('textbox', { name: 'Cover page note' })
  await note.evaluate(() => {
    const times: number[] = []
    let started = 0
    // The array stays on the window, because the times are collected during the typing and read by
    // a second call afterwards.
    Reflect.set(window, 'typingTimes', times)
    // In the capture phase, the window hears the key before the elements inside it, so the work of
    // their own handlers is included.
    window.addEventListener('keydown', () => (started = performance.now()), { capture: true })
    // React renders the changes of an event in a microtask.
    window.addEventListener('input', () =>
      queueMicrotask(() => {
        // Asking for a rectangle forces the layout at once, which the browser would otherwise
        // leave until the next frame.
        document.body.getBoundingClientRect()
        times.push(performance.now() - started)
      }),
    )
  })
  // Sends a key press for each of the 31 characters, whereas filling the field at once would give
  // no times per letter.
  await note.pressSequentially('Please call back before Friday.')
  return median(await note.evaluate((): number[] => Reflect.get(window, 'typingTimes')))
}
