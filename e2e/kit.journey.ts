/*
 * Checks the pages of the kit for accessibility faults and low contrast, and the form controls in
 * forced colors. The tests of the first group come from the file names in the families folder, so
 * a new file there is tested without a change here.
 */
import { readdirSync } from 'node:fs'
import { resolve } from 'node:path'
import { findAccessibilityFaults, findLowContrastTexts } from './accessibility'
import { expect, test } from './fixtures'

test.use({ build: 'kit' })

for (const file of readdirSync(resolve(import.meta.dirname, '../renderer/app/kit/families'))) {
  const family = file.replace('.tsx', '')
  test(`${family}: accessible in every state, legible in every theme and color mode`, async ({ page }) => {
    await page.goto(`/kit/${family}`)
    expect(await findAccessibilityFaults(page)).toEqual([])
    expect(await findLowContrastTexts(page)).toEqual([])
  })
}

test('switches, checkboxes and radio buttons show their state in a contrast theme of the system', async ({
  page,
}) => {
  await page.emulateMedia({ forcedColors: 'active' })
  await page.goto('/kit/forms')
  for (const role of ['switch', 'checkbox', 'radio'] as const) {
    for (const disabled of [false, true]) {
      const control = page.getByRole(role, { disabled }).first()
      const takeScreenshot = async (isChecked: boolean) => {
        // Setting the property directly also works for disabled controls, which cannot be clicked.
        await control.evaluate((input: HTMLInputElement, isChecked) => {
          input.checked = isChecked
        }, isChecked)
        return (await control.screenshot({ animations: 'disabled' })).toString('base64')
      }
      // Two equal images of the same state show that a later difference comes from the checked
      // state and not from rendering.
      const uncheckedImage = await takeScreenshot(false)
      expect(await takeScreenshot(false)).toBe(uncheckedImage)
      expect(await takeScreenshot(true), `${disabled ? 'disabled ' : ''}${role}`).not.toBe(uncheckedImage)
    }
  }
})
