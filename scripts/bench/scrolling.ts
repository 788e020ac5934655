import type { Locator } from '@playwright/test'
import { median } from './stage'

const ROUNDS = 9
const FRAMES = 60

/** Scrolls by a few rows per frame, as with the wheel, and in jumps, as with the scrollbar. */
export async function scrollThrough(list: Locator): Promise<{ longestFrame: number; mostRows: number }> {
  const rounds: { longestFrame: number; mostRows: number }[] = []
  for (let round = 0; round < ROUNDS; round++) {
    const way = { step: round % 2 ? 150 : 5_000, frames: FRAMES }
    rounds.push(
      await list.evaluate(async (scroller, { step, frames }) => {
        scroller.scrollTop = 0
        let longestFrame = 0
        let mostRows = 0
        let last = await new Promise(requestAnimationFrame)
        for (let frame = 0; frame < frames; frame++) {
          scroller.scrollTop += step
          const now = await new Promise(requestAnimationFrame)
          longestFrame = Math.max(longestFrame, now - last)
          mostRows = Math.max(mostRows, scroller.querySelectorAll('[data-index]').length)
          last = now
        }
        return { longestFrame, mostRows }
      }, way),
    )
  }
  return {
    // Other programs cause long frames in a few rounds, but a slow list does in most. So the median is used.
    longestFrame: median(rounds.map(round => round.longestFrame)),
    mostRows: Math.max(...rounds.map(round => round.mostRows)),
  }
}
