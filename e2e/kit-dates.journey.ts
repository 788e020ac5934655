/*
 * Operates the date range dialogs of a demo page mainly by keyboard, and checks which ranges can
 * be set and where the focus goes. Small helpers find buttons and fields by their exact names, and
 * a key helper mixes typed digits with single keys. One picker keeps its range in the URL, which
 * the reload and sharing test relies on; another shows its range as text on the page. The last
 * tests check the dialogs, including that of the filters page, for accessibility and overflow in
 * both color modes.
 */
import type { Page } from '@playwright/test'
import { findAccessibilityFaults } from './accessibility'
import { expect, test } from './fixtures'

test.use({ build: 'kit' })

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const field = (page: Page, name: string) => page.getByLabel(name, { exact: true })
const dialog = (page: Page) => page.getByRole('dialog', { name: 'Select Date Range' })

/** The button whose range is stored in the page's URL. */
const getAddressRange = (page: Page) =>
  page.getByRole('figure', { name: 'in the address' }).getByRole('button')

/** Presses these keys one after the other. Strings of digits are typed. */
async function press(page: Page, ...keys: string[]) {
  for (const key of keys) {
    // The keyboard's press method accepts only names of keys, such as "Tab" or "p". A string like
    // "0510" has to be typed character by character.
    if (/^[\d ]+$/.test(key)) await page.keyboard.type(key)
    else await page.keyboard.press(key)
  }
}

const pad = (value: number) => String(value).padStart(2, '0')
/**
 * Months count from 0, hence the + 1. March 5, 2025 becomes 03052025, the order in which the parts
 * of the field are filled.
 */
const formatDigits = (day: Date) => `${pad(day.getMonth() + 1)}${pad(day.getDate())}${day.getFullYear()}`

test('a range of hours survives a reload, and can be shared by its URL', async ({ page, context }) => {
  await page.goto('/kit/dates')
  await getAddressRange(page).focus()
  // Enter opens the menu, End moves to its last item, and the second Enter chooses that item,
  // which opens the dialog for a custom range.
  await press(page, 'Enter', 'End', 'Enter')
  await expect(field(page, 'After month')).toBeFocused()
  const today = formatDigits(new Date())
  // Only Tabs between date and time are pressed: the digits have to move from month to day to year
  // by themselves. The same goes for "500" and "p", which together give 5:00 PM.
  await press(page, today, 'Tab', '900', 'Tab', today, 'Tab', '500', 'p', 'Enter')
  await expect(dialog(page)).toHaveCount(0)

  const expectHours = async (shown: Page) => {
    await expect(getAddressRange(shown)).toHaveText('Custom Range')
    await getAddressRange(shown).hover()
    // The button shows only "Custom Range", so the hours are read from its tooltip. The dots
    // accept any kind of space before AM and PM.
    await expect(shown.getByRole('tooltip')).toContainText(/9:00:00.AM.*5:00:00.PM/)
  }
  await expectHours(page)
  await page.reload()
  await expectHours(page)
  const colleague = await context.newPage()
  await colleague.goto(page.url())
  await expectHours(colleague)
})

test('a range that ends before it begins cannot be set', async ({ page }) => {
  await page.goto('/kit/dates')
  await button(page, 'Choose the days').press('Enter')
  await expect(field(page, 'After month')).toBeFocused()
  // With last year, both days are in the past whenever the test runs.
  const year = String(new Date().getFullYear() - 1)
  await press(page, '0510', year, 'Tab', '0509', year)
  await expect(page.getByRole('alert')).toHaveText('After must be on or before Before')
  // Enter in a field and the button are two ways to set the range, and both must leave the dialog
  // open.
  await press(page, 'Enter')
  await button(page, 'Set Date Range').press('Enter')
  await expect(dialog(page)).toBeVisible()
  await field(page, 'Before day').focus()
  // Only the day changes, from 9 to 10. Both ends are now May 10, which is allowed and covers that
  // whole day.
  await press(page, '10', 'Enter')
  await expect(dialog(page)).toHaveCount(0)
  await expect(page.getByText(`5/10/${year}, 12:00:00 AM – 5/10/${year}, 11:59:59 PM`)).toBeVisible()
})

test('days are chosen by keyboard alone, and Enter sets the range only where it has no other use', async ({
  page,
}) => {
  await page.goto('/kit/dates')
  await button(page, 'Choose the days').press('Enter')
  await expect(field(page, 'After month')).toBeFocused()
  await press(page, '01152025')
  await expect(page.getByRole('heading', { name: 'January 2025' })).toBeVisible()

  // Tab passes the Before field and the two buttons that change the month, and reaches the typed day.
  await press(page, 'Tab', 'Tab', 'Tab', 'Tab', 'Tab', 'Tab')
  // Three of the six Tabs go to the month, day and year of the Before field, two to the month
  // buttons, and the last to the day.
  await expect(button(page, 'Wednesday, January 15, 2025')).toBeFocused()
  // Two months after January 15 is March 15, and one day back is March 14. Enter on a day picks it
  // as the end of the range and leaves the dialog open.
  await press(page, 'PageDown', 'PageDown', 'ArrowLeft', 'Enter')
  await expect(button(page, 'Friday, March 14, 2025')).toBeFocused()
  await expect(field(page, 'Before month')).toHaveValue('03')

  await button(page, 'Clear').press('Enter')
  await expect(field(page, 'After month')).toHaveValue('')
  await button(page, 'Close').press('Enter')
  await expect(dialog(page)).toHaveCount(0)
  await expect(button(page, 'Choose the days')).toBeFocused()
  await expect(page.getByText('–', { exact: true })).toBeVisible()
})

test('an incomplete date cannot be set, and its first empty part gets the focus', async ({ page }) => {
  await page.goto('/kit/dates')
  await getAddressRange(page).click()
  await page.getByRole('menuitem', { name: 'Custom Range' }).click()
  await button(page, 'Clear').click()
  await field(page, 'Before month').click()
  // A 1 may be the start of 10, 11 or 12, so the month waits for more. Leaving the part completes
  // it to 01, without taking the focus back from the year.
  await press(page, '1')
  await field(page, 'Before year').click()
  await expect(field(page, 'Before month')).toHaveValue('01')
  await expect(field(page, 'Before year')).toBeFocused()
  await button(page, 'Set Date Range').click()
  // The After field is wholly empty and does not count as incomplete. Before has its month, so its
  // day is the first empty part.
  await expect(field(page, 'Before day')).toBeFocused()
  await expect(dialog(page)).toBeVisible()
})

for (const mode of ['light', 'dark']) {
  test(`the dialogs are accessible and fit a narrow window, ${mode}`, async ({ page }) => {
    await page.setViewportSize({ width: 480, height: 700 })
    await page.goto(`/kit/dates?mode=${mode}`)
    await getAddressRange(page).click()
    await page.getByRole('menuitem', { name: 'Custom Range' }).click()
    await expectAccessibleDialog(page)
    // The check expects exactly one dialog, so this one has to close before the next opens.
    await page.keyboard.press('Escape')
    await button(page, 'Choose the days').click()
    await press(page, '01152025', 'Tab', '02152025')
    await expectAccessibleDialog(page)

    await page.goto(`/kit/filters?mode=${mode}`)
    await button(page, 'Filters').first().click()
    await button(page, 'Missed').click()
    await expectAccessibleDialog(page)
  })
}

async function expectAccessibleDialog(page: Page) {
  await expect(page.getByRole('dialog')).toHaveCount(1)
  // Positions and colors are final only after the panel's own animations, so the checks wait for
  // them.
  await page
    .getByRole('dialog')
    .evaluate(panel => Promise.all(panel.getAnimations().map(({ finished }) => finished)))
  expect(await findAccessibilityFaults(page)).toEqual([])
  // Counts the panel and its direct children whose content is wider than their box: 500 pixels of
  // content in a part 440 wide counts as one.
  const hidden = await page
    .getByRole('dialog')
    .evaluate(panel => [panel, ...panel.children].filter(part => part.scrollWidth > part.clientWidth).length)
  expect(hidden).toBe(0)
}
