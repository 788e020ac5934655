// The cost of the rooms of a large hotel for a front desk that keeps them open all day.
import hotelRooms from '../../local-service/records/hotel-rooms'
import { signIn } from '../../stage/signed-in-page'
import { countRenderedComponents, installRenderCounter } from './render-counter'
import type { BenchContext, Measurement } from './stage'

const POLL_MS = 30_000
/** The countdowns below the two lists of calls. */
const COUNTDOWNS = 2
/** The components of the tile of one room, with its buttons and icons, and of the list around it. */
const COMPONENTS_OF_TILE = 30

export async function measureHotelRooms({ browser, service }: BenchContext): Promise<Measurement[]> {
  const rooms = service.get(hotelRooms)
  rooms.addManyRooms()
  const context = await browser.newContext()
  try {
    await context.addInitScript(installRenderCounter)
    const page = await context.newPage()
    await page.clock.install()
    await page.goto(`${service.webUrl}/login?returnUrl=/hotels`)
    await signIn(page, service, 'felix')
    await page.getByRole('button', { name: 'Open room 4207' }).waitFor()
    await page.clock.pauseAt(Date.now() + 2 * POLL_MS)
    const second = await countRenderedComponents(page, () => page.clock.runFor(1_000))
    // `fastForward` fires each timer once, including those of the countdowns.
    const poll = () => page.clock.fastForward(POLL_MS)
    const silent = await countRenderedComponents(page, poll)
    rooms.leaveVoicemail('101')
    const changed = await countRenderedComponents(page, poll)
    const formatCounts = ({ rendered, mounted }: typeof second) =>
      `renders ${rendered} of ${mounted} components`
    return [
      {
        label: 'a second that passes over 500 rooms',
        value: formatCounts(second),
        limit: 'the countdowns',
        isWithin: second.rendered === COUNTDOWNS,
      },
      {
        label: 'a poll of 500 rooms without news',
        value: formatCounts(silent),
        limit: 'the countdowns',
        isWithin: silent.rendered === COUNTDOWNS,
      },
      {
        label: 'the same with one room changed',
        value: formatCounts(changed),
        limit: 'one tile',
        isWithin: changed.rendered > COUNTDOWNS && changed.rendered <= COMPONENTS_OF_TILE,
      },
    ]
  } finally {
    await context.close()
  }
}
