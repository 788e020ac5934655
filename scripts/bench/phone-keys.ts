// The editor of a phone with 120 keys, each of which can be for one of 999 lines.
import { signIn } from '../../stage/signed-in-page'
import { countRenderedComponents, installRenderCounter } from './render-counter'
import type { BenchContext, Measurement } from './stage'

const CALL_STATION = 104
const MAX_ELEMENTS = 5000

export async function measurePhoneKeys({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext()
  try {
    const page = await context.newPage()
    await page.addInitScript(installRenderCounter)
    await page.goto(`${service.webUrl}/login?returnUrl=/admin/devices/${CALL_STATION}`)
    await signIn(page, service, 'grace')
    await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
    await page.getByRole('combobox', { name: 'Value 60', exact: true }).nth(1).getByText('Desk').waitFor()
    const elements = await page.locator('*').count()

    const label = page.getByRole('textbox', { name: 'Label 30', exact: true }).first()
    await label.press('End')
    // The first letter also marks the form as changed.
    await countRenderedComponents(page, () => page.keyboard.press('a'))
    const { renderedRows } = await countRenderedComponents(page, () => page.keyboard.press('b'))
    return [
      {
        label: 'a phone with 120 keys, on a PBX with 999 lines',
        value: `${elements} elements`,
        limit: String(MAX_ELEMENTS),
        isWithin: elements < MAX_ELEMENTS,
      },
      {
        label: 'a letter in the label of one of them',
        value: `renders ${renderedRows} of 120 rows`,
        limit: '1',
        isWithin: renderedRows === 1,
      },
    ]
  } finally {
    await context.close()
  }
}
