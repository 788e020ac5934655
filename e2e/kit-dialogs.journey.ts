/*
 * Opens the dialogs of a demo page and checks how they close, where the focus goes and what
 * remains on the page afterwards. Each test starts on that page, and two of them then go to
 * another. Most end with a shared check that no layer, hidden element or body style is left over,
 * which is run only once every dialog should be closed. The last tests examine the open dialogs
 * for accessibility and contrast, and the initial focus of the filter dialog.
 */
import type { Page } from '@playwright/test'
import { findAccessibilityFaults, findLowContrastTexts } from './accessibility'
import { expect, test } from './fixtures'

test.use({ build: 'kit' })
test.beforeEach(({ page }) => page.goto('/kit/dialogs'))

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * The dialogs whose contrast is measured as well. The others get only the accessibility check.
 */
const ONE_PER_APPEARANCE = ['Add a spot', 'Edit the room', 'Choose a range', 'Delete']
/**
 * The role of an alertdialog is not matched by a search for dialog, so both are listed. The :is()
 * keeps them one selector that can be combined with others.
 */
const OPEN = ':is([role=dialog], [role=alertdialog])'
const dialogs = (page: Page) => page.locator(OPEN)

/** Expects that a closed dialog leaves nothing behind: an invisible layer would block every click. */
async function expectPlainPage(page: Page) {
  // Waiting for the dialogs to go comes first, because the page is read only once below. An empty
  // style attribute counts as none.
  await expect(dialogs(page)).toHaveCount(0)
  expect(
    await page.evaluate(() => ({
      layers: document.querySelectorAll('body > [data-scope]:not([data-scope=toast])').length,
      hidden: document.querySelectorAll('[inert], [aria-hidden=true]:not(svg):not(span)').length,
      style: document.body.getAttribute('style') || null,
    })),
  ).toEqual({ layers: 0, hidden: 0, style: null })
}

const parkingLots = (page: Page) => page.getByRole('combobox', { name: 'Parking Spot' })

/** Opens the list of the focused field, and expects Escape to close only the list. */
async function closeListByEscape(page: Page) {
  const levels = await dialogs(page).count()
  await expect(parkingLots(page)).toBeFocused()
  await page.keyboard.press('ArrowDown')
  // The list must be open before Escape is pressed, or the key would reach the dialog and close
  // that instead.
  await expect(page.getByRole('option', { name: 'Parking 2' })).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('listbox')).toHaveCount(0)
  await expect(parkingLots(page)).toBeFocused()
  await expect(dialogs(page)).toHaveCount(levels)
}

test('Escape closes a list, then its dialog, and returns the focus to the opener', async ({ page }) => {
  await button(page, 'Add a spot').click()
  await closeListByEscape(page)
  await page.keyboard.press('Escape')
  await expectPlainPage(page)
  await expect(button(page, 'Add a spot')).toBeFocused()
})

test('Escape closes three nested dialogs one by one, and each returns the focus to its opener', async ({
  page,
}) => {
  const openers = ['First level', 'Second level', 'Third level']
  await button(page, 'First level').focus()
  // Each opener after the first sits in the dialog opened before it and must have the focus at
  // once, so Enter alone goes down all three levels.
  for (const [index, name] of openers.entries()) {
    await expect(button(page, name)).toBeFocused()
    await page.keyboard.press('Enter')
    await expect(dialogs(page)).toHaveCount(index + 1)
  }
  await closeListByEscape(page)
  // The way back runs from the third opener to the first. With index 0, 1 and 2, the dialogs left
  // are 2, 1 and 0.
  for (const [index, name] of openers.toReversed().entries()) {
    await page.keyboard.press('Escape')
    await expect(dialogs(page)).toHaveCount(2 - index)
    await expect(button(page, name)).toBeFocused()
  }
  await expectPlainPage(page)
  // Opening one more dialog shows that the page still reacts to clicks after the nested ones.
  await button(page, 'Delete').click()
  await expect(page.getByRole('alertdialog')).toBeVisible()
})

test('Escape, a click outside and "Close" close a dialog, except one that must be answered', async ({
  page,
}) => {
  // These are functions, so each action runs only when its turn comes, on a newly opened dialog.
  // The point 5, 400 lies at the left edge of the window, outside the dialog.
  const closeActions = [
    () => page.keyboard.press('Escape'),
    () => page.mouse.click(5, 400),
    () => button(page, 'Close').click(),
  ]
  for (const close of closeActions) {
    await button(page, 'Choose a range').click()
    await expect(page.getByRole('textbox')).toBeFocused()
    await close()
    await expectPlainPage(page)
    await expect(button(page, 'Choose a range')).toBeFocused()
  }
  await button(page, 'Renew').click()
  await expect(button(page, 'Sign in again')).toBeFocused()
  await expect(button(page, 'Close')).toBeDisabled()
  // "Close" is left out because it is disabled here, and a click would wait for it to become
  // enabled.
  for (const close of closeActions.slice(0, 2)) await close()
  // A dialog that is fading out can still be visible, so its state is checked instead.
  await expect(page.getByRole('dialog', { name: 'Session expired' })).toHaveAttribute('data-state', 'open')
  await button(page, 'Sign in again').click()
  await expectPlainPage(page)
})

test('announcements and toasts still reach the user while a dialog is open', async ({ page }) => {
  // Replaces the page opened before each test, as this one needs a button that shows a toast and
  // one that opens a dialog.
  await page.goto('/kit')
  await button(page, 'Delete a switchboard').click()
  await button(page, 'Choose a range').click()
  await expect(page.locator('#root')).toHaveAttribute('aria-hidden', 'true')
  await expect(page.locator('[aria-live=assertive]')).toHaveCount(1)
  // An open dialog hides the root from screen readers. The live region must lie outside every
  // hidden element, or its announcements would be lost.
  await expect(page.locator('[aria-hidden=true] [aria-live=assertive]')).toHaveCount(0)

  const toast = page.getByRole('status', { name: 'Switchboard deleted' })
  await toast.getByRole('button', { name: 'Close' }).click()
  await expect(toast).toHaveCount(0)
  // The toast is outside the dialog, yet a click on it must not count as a click outside that
  // closes the dialog.
  await expect(page.getByRole('dialog')).toHaveAttribute('data-state', 'open')
})

test('a confirmation of a deletion focuses Cancel, and its full text is the description', async ({
  page,
}) => {
  await button(page, 'Delete').press('Enter')
  const question = page.getByRole('alertdialog', { name: 'Delete playlist?' })
  await expect(question).toHaveAccessibleDescription('Delete “Waiting”? This cannot be undone.')
  // Enter right after opening must cancel, so a key pressed twice by accident deletes nothing.
  await expect(button(page, 'Cancel')).toBeFocused()
  await page.keyboard.press('Enter')
  await expectPlainPage(page)
  await expect(button(page, 'Delete')).toBeFocused()
})

test('a confirmation that follows another one focuses its own default button', async ({ page }) => {
  await button(page, 'Reset the rooms').press('Enter')
  await expect(button(page, 'Reset')).toBeFocused()
  await page.keyboard.press('Enter')
  // The second question replaces the first, so the test waits for its default button. Otherwise
  // the next Enter could still go to the first question.
  await expect(button(page, 'Keep them')).toBeFocused()
  await page.keyboard.press('Enter')
  await expectPlainPage(page)
  // The button that had opened the second question is gone, so the focus has to return to the one
  // that started the sequence.
  await expect(button(page, 'Reset the rooms')).toBeFocused()
})

test('Escape closes the tooltip of the close button first, then the dialog', async ({ page }) => {
  await button(page, 'Choose a range').press('Enter')
  await expect(page.getByRole('textbox')).toBeFocused()
  // The close button comes just before the text field in the tab order, and reaching it by
  // keyboard shows its tooltip.
  await page.keyboard.press('Shift+Tab')
  await expect(page.getByRole('tooltip', { name: 'Close' })).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('tooltip')).toHaveCount(0)
  await expect(page.getByRole('dialog')).toHaveAttribute('data-state', 'open')
  await page.keyboard.press('Escape')
  await expectPlainPage(page)
})

test('every open dialog is accessible, and legible in every theme and color mode', async ({ page }) => {
  // Contrast measured in the middle of a fade would not be that of the finished dialog, so the
  // page is asked for reduced motion.
  await page.emulateMedia({ reducedMotion: 'reduce' })
  const openers = await page.locator('figure').getByRole('button').allTextContents()
  // The names are read from the page, so a dialog added to a figure is covered too. "Renew" is
  // left out because its dialog ignores Escape, which closes the others here.
  for (const name of openers.filter(opener => opener !== 'Renew')) {
    await button(page, name).click()
    await expect(dialogs(page)).toBeVisible()
    // The name is passed as the message, so a failure tells which dialog it concerns.
    expect(await findAccessibilityFaults(page, OPEN), name).toEqual([])
    if (ONE_PER_APPEARANCE.includes(name)) expect(await findLowContrastTexts(page, OPEN), name).toEqual([])
    await page.keyboard.press('Escape')
    await expect(dialogs(page)).toHaveCount(0)
  }
})

test('the filter dialog opens with the focus on its first option', async ({ page }) => {
  await page.goto('/kit/filters')
  // The page has more than one button of this name, and a locator that matches several cannot be
  // pressed without first().
  await button(page, 'Filters').first().press('Enter')
  await expect(button(page, 'Inbound')).toBeFocused()
})
