// A hundred texting groups on one page. Each row loads its own members, and the list doesn't wait for them.
import { signIn } from '../../stage/signed-in-page'
import type { BenchContext, Measurement } from './stage'

const SLOW_RESPONSE_MS = 20_000
const MEMBERS = '/app/v1/message-group-members/'

export async function measureMessagingGroups({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext()
  const endDelay = service.faults.delay(SLOW_RESPONSE_MS, {
    route: `GET ${MEMBERS}`,
    times: Number.POSITIVE_INFINITY,
  })
  try {
    const page = await context.newPage()
    await page.goto(`${service.webUrl}/login?returnUrl=/admin/messaging-groups`)
    await signIn(page, service, 'grace')
    let responses = 0
    page.on('response', response => {
      if (response.url().includes(MEMBERS)) responses++
    })
    await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
    const names = page.getByRole('table', { name: 'Messaging' }).getByRole('link')
    await page.getByLabel('Results per page:').selectOption('100')
    await page.getByText('1—100 of 120').waitFor()
    await names.nth(9).waitFor()
    const earlyResponses = responses
    const rows = await names.count()
    return [
      {
        label: '100 texting groups',
        value: `show ${rows} rows after ${earlyResponses} responses about members`,
        limit: '0 responses, 40 rows',
        isWithin: earlyResponses === 0 && rows <= 40,
      },
    ]
  } finally {
    endDelay()
    await context.close()
  }
}
