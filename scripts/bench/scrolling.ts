import type { Locator } from '@playwright/test'
import { median } from './stage'

const ROUNDS = 9
const FRAMES = 60

/**
 * Scrolls by a few rows per frame, as with the wheel, and in jumps, as with the scrollbar. Returns the longest frame
 * in milliseconds, and the most rows that were mounted at a time.
 */
export async function scrollAndMeasure(list: Locator): Promise<{ longestFrame: number; maxRows: number }> {
  const rounds: { longestFrame: number; maxRows: number }[] = []
  for (let round = 0; round < ROUNDS; round++) {
    const options = { step: round % 2 ? 150 : 5_000, frames: FRAMES }
    rounds.push(
      await list.evaluate(async (scroller, { step, frames }) => {
        scroller.scrollTop = 0
        let longestFrame = 0
        let maxRows = 0
        let last = await new Promise(requestAnimationFrame)
        for (let frame = 0; frame < frames; frame++) {
          scroller.scrollTop += step
          const now = await new Promise(requestAnimationFrame)
          longestFrame = Math.max(longestFrame, now - last)
          maxRows = Math.max(maxRows, scroller.querySelectorAll('[data-index]').length)
          last = now
        }
        return { longestFrame, maxRows }
      }, options),
    )
  }
  return {
    // Other programs cause long frames in a few rounds, but a slow list does in most. So the median is used.
    longestFrame: median(rounds.map(round => round.longestFrame)),
    maxRows: Math.max(...rounds.map(round => round.maxRows)),
  }
}
