// How soon a number can be typed after opening the form from any screen, and the requests sent meanwhile.
import { openSignedInWithWebPhone } from '../../stage/signed-in-page'
import { type BenchContext, type Measurement, median } from './stage'

const ROUNDS = 9
const SETTLING_MS = 3_000
const PAUSE_MS = 1_000

export async function measureNewCallForm({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext()
  try {
    const page = await openSignedInWithWebPhone(context, service, 'anna')
    await page.waitForTimeout(SETTLING_MS)
    const times: number[] = []
    for (let round = 0; round < ROUNDS; round++) {
      await page.getByRole('button', { name: 'New Action' }).click()
      times.push(
        await page.getByRole('menuitem', { name: 'New Call' }).evaluate(async (item: HTMLElement) => {
          const started = performance.now()
          item.click()
          while (!document.activeElement?.matches('[role=dialog] [role=combobox]')) {
            await new Promise(requestAnimationFrame)
          }
          return performance.now() - started
        }),
      )
      if (round < ROUNDS - 1) await page.keyboard.press('Escape')
      await page.waitForTimeout(PAUSE_MS)
    }
    const countBefore = service.requests.length
    await page.keyboard.type('ana abbott', { delay: 50 })
    await page.waitForTimeout(PAUSE_MS)
    const searches = service.requests
      .slice(countBefore)
      .filter(({ path }) => path.endsWith('/contacts/')).length
    const delay = median(times)
    return [
      {
        label: 'a new call takes its first key',
        value: `${delay.toFixed(0)} ms after it was opened`,
        limit: '100 ms',
        isWithin: delay <= 100,
      },
      {
        label: 'ten letters typed at speed',
        value: `${searches} ${searches === 1 ? 'search' : 'searches'} of contacts`,
        limit: '1',
        isWithin: searches === 1,
      },
    ]
  } finally {
    await context.close()
  }
}
