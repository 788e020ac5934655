// The setup of a PBX with 3,200 phone numbers, of which its page shows two.
import { CLINICS_PBX_ID } from '../../local-service/seed'
import { openSignedIn } from '../../stage/signed-in-page'
import type { BenchContext, Measurement } from './stage'

const SETTLING_MS = 3_000
const MAX_NUMBERS = 5

export async function measurePbxSettings({ browser, service }: BenchContext): Promise<Measurement[]> {
  const member = service.accounts.find('sven')
  const before = { ...member }
  Object.assign(member, { pbx_ids: [CLINICS_PBX_ID] })
  const context = await browser.newContext()
  try {
    const page = await openSignedIn(context, service, 'sven')
    const resultCounts: Promise<number>[] = []
    page.on('response', response => {
      if (!response.url().includes('/phone-numbers/')) return
      resultCounts.push(response.json().then(({ results }) => results.length))
    })
    await page.goto(`${service.webUrl}/admin/pbx-settings`)
    await page.getByRole('button', { name: 'Update' }).waitFor()
    await page.waitForTimeout(SETTLING_MS)
    const count = (await Promise.all(resultCounts)).reduce((sum, length) => sum + length, 0)
    return [
      {
        label: 'the settings of a PBX with 3,200 phone numbers',
        value: `ask for ${count} of them`,
        limit: String(MAX_NUMBERS),
        isWithin: count > 0 && count <= MAX_NUMBERS,
      },
    ]
  } finally {
    Object.assign(member, before)
    await context.close()
  }
}
