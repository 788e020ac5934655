/*
 * Drives the menus, selects and comboboxes of the kit, mainly by keyboard, and checks where the
 * focus lands. Popups are found through their data-scope attribute, so a count of 0 shows that a
 * closed list has left no element in the page. Assertions between key presses also serve as waits,
 * since a key goes to whatever has the focus at that moment. The last tests repeat the opening and
 * closing in a narrow window and, for both color modes, with an accessibility check.
 */
import type { Page } from '@playwright/test'
import { findAccessibilityFaults } from './accessibility'
import { expect, test } from './fixtures'

test.use({ build: 'kit' })

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const popups = (page: Page) => page.locator('[data-scope=popover]')
/**
 * The keys are sent one after another, so each reaches the element that the previous key left
 * focused.
 */
const press = async (page: Page, ...keys: string[]) => {
  for (const key of keys) await page.keyboard.press(key)
}

test('a menu is opened, searched and closed by keyboard alone, and leaves nothing behind', async ({
  page,
}) => {
  await page.goto('/kit/menus')
  const opener = button(page, 'Anna Bell')
  const row = (name: string) => page.getByRole('menuitem', { name })
  await opener.focus()
  await press(page, 'Enter')
  await expect(row('Settings')).toBeFocused()
  await press(page, 'ArrowUp')
  await expect(row('Log Out')).toBeFocused()
  // Typed letters move the focus to the row whose name starts with them, regardless of case.
  await page.keyboard.type('sw')
  await expect(row('Switch PBX')).toBeFocused()
  await press(page, 'Escape')
  await expect(opener).toBeFocused()
  await expect(popups(page)).toHaveCount(0)

  // Tab and Shift+Tab close the menu and move the focus on from its button.
  await press(page, 'ArrowDown', 'Tab')
  await expect(button(page, 'Extensions')).toBeFocused()
  await press(page, 'ArrowDown', 'Shift+Tab')
  await expect(opener).toBeFocused()
  await expect(popups(page)).toHaveCount(0)

  // Space opens the menu, End moves to its last row and Enter chooses it, after which the button
  // has the focus again.
  await press(page, 'Space', 'End', 'Enter')
  await expect(opener).toBeFocused()
  await expect(popups(page)).toHaveCount(0)
})

test('any of 500 menu items can take the focus, although few are rendered', async ({ page }) => {
  await page.goto('/kit/menus')
  await button(page, 'Extensions').press('Enter')
  const rows = page.getByRole('menuitem')
  const row = (name: string) => page.getByRole('menuitem', { name, exact: true })
  await press(page, 'End')
  await expect(row('Extension 500')).toBeFocused()
  await expect(row('Extension 500')).toBeInViewport({ ratio: 1 })
  // The space belongs to the searched name here. It must not activate the focused row, as Space
  // does on a button.
  await page.keyboard.type('extension 250')
  await expect(row('Extension 250')).toBeFocused()
  await expect(row('Extension 250')).toBeInViewport({ ratio: 1 })
  await expect(row('Extension 251')).toBeInViewport()
  // The focused row stays rendered while the user scrolls away from it.
  await row('Extension 250').hover()
  // The wheel scrolls what is under the mouse, hence the hover before it. A negative distance
  // scrolls up.
  await page.mouse.wheel(0, -9_000)
  // Waiting for a row far above shows that the list has followed the scrolling before the next key
  // is pressed.
  await expect(row('Extension 50')).toBeAttached()
  await press(page, 'ArrowDown')
  await expect(row('Extension 251')).toBeFocused()
  await expect(row('Extension 251')).toBeInViewport({ ratio: 1 })
  // The limit of 40 out of 500 rows shows that the list renders just a section of its items.
  expect(await rows.count()).toBeLessThanOrEqual(40)
})

test('the arrow keys move through the search results, and more of them are loaded on the way', async ({
  page,
}) => {
  await page.goto('/kit/selects')
  const opener = button(page, 'Anna Bell 1')
  await opener.press('Enter')
  const search = page.getByRole('combobox', { name: 'Search Numbers' })
  await expect(search).toBeFocused()
  // The first option is active at the start, so 59 steps lead to number 60.
  await press(page, ...Array<string>(59).fill('ArrowDown'))
  const active = page.locator('[role=option][data-highlighted]')
  await expect(active).toHaveText('Zoë Müller 60')
  await expect(active).toBeInViewport({ ratio: 1 })
  // The focus stays in the search field, so assistive technology learns of the active option
  // through its id.
  await expect(search).toHaveAttribute('aria-activedescendant', (await active.getAttribute('id')) ?? '')
  await press(page, 'Enter')
  await expect(button(page, 'Zoë Müller 60')).toBeFocused()
  await expect(popups(page)).toHaveCount(0)
})

test('a combobox finds one of 500 people, and Escape restores the previous selection', async ({ page }) => {
  await page.goto('/kit/selects')
  const field = page.getByRole('region', { name: 'SearchableCombobox' }).getByRole('combobox').first()
  await field.focus()
  // The query has neither the capital nor the umlaut of the name, and the number is incomplete,
  // yet 495 is found.
  await page.keyboard.type('muller 49')
  await press(page, 'ArrowDown', 'Enter')
  await expect(field).toHaveValue('Zoë Müller 495')
  await page.keyboard.type('unknown')
  await expect(page.getByRole('status').filter({ hasText: 'No matches' })).toBeVisible()
  await press(page, 'Escape')
  await expect(field).toHaveValue('Zoë Müller 495')
  await expect(popups(page)).toHaveCount(0)
})

test('Escape closes the list, then the dialog around it', async ({ page }) => {
  await page.goto('/kit/selects')
  await button(page, 'Add Extension Presence').press('Enter')
  const dialog = page.getByRole('dialog')
  const field = dialog.getByRole('combobox', { name: 'Extension' })
  await expect(field).toBeFocused()
  await press(page, 'Enter')
  await expect(dialog.getByPlaceholder('Select...')).toBeFocused()
  await page.keyboard.type('rai 4')
  await expect(popups(page).getByRole('option', { name: 'Sita Rai 4', exact: true }).first()).toBeInViewport({
    ratio: 1,
  })
  await press(page, 'Escape')
  await expect(popups(page)).toHaveCount(0)
  await expect(field).toBeFocused()

  // A click outside the list closes only the list.
  await press(page, 'Enter')
  await expect(dialog.getByPlaceholder('Select...')).toBeFocused()
  await dialog.getByRole('heading').click()
  await expect(popups(page)).toHaveCount(0)
  await expect(dialog).toBeVisible()

  // Escape in a list that is always visible closes the dialog at once.
  await dialog.getByPlaceholder('Filter...').press('Escape')
  await expect(dialog).toHaveCount(0)
  await expect(button(page, 'Add Extension Presence')).toBeFocused()
})

test('a menu stays inside a narrow window', async ({ page }) => {
  await page.setViewportSize({ width: 320, height: 400 })
  await page.goto('/kit/menus')
  for (const opener of await page.locator('figure [aria-haspopup]').all()) {
    await opener.press('Enter')
    await expect(popups(page).first()).toBeInViewport({ ratio: 1 })
    // A popup squeezed to a few pixels would also fit into the viewport, so its width is checked
    // too.
    expect((await popups(page).first().boundingBox())?.width).toBeGreaterThan(100)
    await press(page, 'Escape')
  }
})

for (const mode of ['light', 'dark']) {
  test(`every open list is accessible, ${mode}`, async ({ page }) => {
    for (const family of ['menus', 'selects']) {
      await page.goto(`/kit/${family}?mode=${mode}`)
      // Comboboxes are inputs, which the first selector may miss. An open one no longer matches
      // aria-expanded=false, and the locators from all() are resolved by position when used. The
      // list must therefore be closed before the next opener is pressed.
      for (const opener of await page
        .locator('figure [aria-haspopup], figure input[aria-expanded=false]')
        .all()) {
        await opener.press('ArrowDown')
        await expect(popups(page).first()).toBeVisible()
        expect(await findAccessibilityFaults(page, '[data-scope=popover]')).toEqual([])
        await press(page, 'Escape')
        await expect(popups(page)).toHaveCount(0)
      }
    }
  })
}
