// The cost of the administration for users who never open it, and the requests of a search among 2,000 users.
import { openSignedIn } from '../../stage/signed-in-page'
import { type BenchContext, type Measurement, median } from './stage'

/** Texts that only the scripts of the administration contain. */
const OF_ADMINISTRATION = /baseSettings\.adminSections|users\.list\.column|userGroups\.list\.column/
const SETTLING_MS = 3_000
const ROUNDS = 5
/** Longer than the pause in typing after which the search is sent. */
const AFTER_A_PAUSE_MS = 600
const SLOW_ANSWER_MS = 1_500
const TYPED = 'staff-1109'

export async function measureAdministration({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext()
  try {
    const loaded: Promise<string>[] = []
    const isOfAdministration = async () =>
      (await Promise.all(loaded)).filter(script => OF_ADMINISTRATION.test(script))
    context.on('response', response => {
      if (response.url().endsWith('.js')) loaded.push(response.text().catch(() => ''))
    })
    const page = await openSignedIn(context, service, 'sofia')
    await page.waitForTimeout(SETTLING_MS)
    const early = await isOfAdministration()

    await page.goto(`${service.webUrl}/admin/users`)
    const search = page.getByRole('textbox', { name: 'Search users' })
    await search.waitFor()
    if ((await isOfAdministration()).length === early.length)
      throw new Error('Its scripts are not recognised.')

    const open = new Set<string>()
    const isSearch = (address: string) => address.includes('/users/?') && address.includes('search=')
    page.on('request', request => isSearch(request.url()) && open.add(request.url()))
    page.on('requestfinished', request => open.delete(request.url()))
    page.on('requestfailed', request => open.delete(request.url()))
    const left: number[] = []
    for (let round = 0; round < ROUNDS; round++) {
      const endDelay = service.faults.delay(SLOW_ANSWER_MS, {
        route: 'GET /app/v1/pbxes/{pbxId}/users/',
        times: Number.POSITIVE_INFINITY,
      })
      await search.pressSequentially(TYPED)
      await page.waitForTimeout(AFTER_A_PAUSE_MS)
      left.push(open.size)
      endDelay()
      await search.fill('')
      await page.waitForTimeout(SLOW_ANSWER_MS)
    }
    return [
      {
        what: 'the administration before it is opened',
        value: `${early.reduce((sum, script) => sum + script.length, 0)} bytes loaded`,
        limit: 'none',
        isWithin: early.length === 0,
      },
      {
        what: `${TYPED.length} letters typed into the search for users`,
        value: `leave ${median(left)} open requests`,
        limit: '1',
        isWithin: median(left) === 1,
      },
    ]
  } finally {
    await context.close()
  }
}
