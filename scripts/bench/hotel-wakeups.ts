// Scheduling wake-up calls for a whole hotel at once, and searching the list of past ones.
import type { Page } from '@playwright/test'
import hotelRooms from '../../local-service/records/hotel-rooms'
import { signIn } from '../../stage/signed-in-page'
import { selectExampleWakeupTime } from '../../stage/wakeup-time'
import { scrollAndMeasure } from './scrolling'
import type { BenchContext, Measurement } from './stage'

/**
 * The rooms are added before the page is opened, so that its first load already contains them.
 */
export async function measureHotelWakeups({ browser, service }: BenchContext): Promise<Measurement[]> {
  service.get(hotelRooms).addManyRooms()
  const context = await browser.newContext()
  try {
    const page = await context.newPage()
    await page.goto(`${service.webUrl}/login?returnUrl=/hotels/wakeup`)
    await signIn(page, service, 'otto')
    const staging = await stageAllRooms(page)
    await page.goto(`${service.webUrl}/hotels/wakeup-history`)
    const { typing, scrolling } = await measureHistory(page)
    return [
      {
        label: 'wake-up calls for 500 rooms, chosen at once',
        value: `show after ${staging.toFixed(0)} ms`,
        limit: '100 ms',
        isWithin: staging <= 100,
      },
      {
        label: 'a letter in the search of 20,000 wake-up calls',
        value: `shows its result after ${typing.toFixed(0)} ms`,
        limit: '100 ms',
        isWithin: typing <= 100,
      },
      {
        label: 'scrolling through all of them',
        value: `longest frame ${scrolling.toFixed(0)} ms`,
        limit: '32 ms',
        isWithin: scrolling <= 32,
      },
    ]
  } finally {
    await context.close()
  }
}

/**
 * Selects the rooms and a time first, without measuring. Only the step from the click on the
 * button to the first pending row is timed.
 */
async function stageAllRooms(page: Page): Promise<number> {
  const rooms = page.getByRole('table', { name: 'Wake-Up Scheduling' })
  await rooms.getByRole('checkbox', { name: 'Select all rooms' }).check()
  await selectExampleWakeupTime(page)
  // Clicking and waiting inside the page keeps the messages between Playwright and the browser out
  // of the time.
  return page.getByRole('button', { name: 'Add to pending changes' }).evaluate(async button => {
    const started = performance.now()
    // The element may also be an SVG element by its type, which has no click method. The check
    // narrows it.
    if (button instanceof HTMLElement) button.click()
    // Looks once per frame. If the row already exists when the click returns, the loop is skipped.
    while (!document.querySelector('table[aria-label="Pending Changes"] tbody tr')) {
      await new Promise(requestAnimationFrame)
    }
    return performance.now() - started
  })
}

async function measureHistory(page: Page) {
  // Both the filter and the page size are set to All, so that scrolling and searching work on the
  // full list.
  await page.getByRole('combobox', { name: 'Show' }).click()
  await page.getByRole('listbox').getByRole('option', { name: 'All' }).click()
  await page.getByLabel('Results per page:').selectOption('All')
  const list = page.locator('[data-scrolling-list]')
  await list.locator('tbody tr').first().waitFor()
  // Scrolling comes before the search, because the search changes the number of rows in the list.
  const { longestFrame: scrolling } = await scrollAndMeasure(list)
  const typing = await page.getByRole('textbox', { name: 'Search' }).evaluate(async field => {
    const table = document.querySelector('table')
    // This is the total that the table announces, which can differ from the number of rows in the
    // document. It must be read before the letter is entered.
    const before = table?.ariaRowCount
    field.focus()
    const started = performance.now()
    // Inserts the text into the focused field as an edit by the user, which fires the input event
    // that React listens for. Assigning the value wouldn't fire it.
    document.execCommand('insertText', false, '7')
    // Ends when the total changes, so the search for 7 has to match fewer calls than the full list
    // has.
    while (table?.ariaRowCount === before) await new Promise(requestAnimationFrame)
    return performance.now() - started
  })
  return { typing, scrolling }
}
