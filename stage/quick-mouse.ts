import type { Locator, Page } from '@playwright/test'

/**
 * Uses the mouse as a user does: it doesn't wait until the target accepts clicks, and quick clicks in the same place
 * count as double clicks. The clock of the page only continues while this mouse waits, so a busy machine changes nothing.
 */
export class QuickMouse {
  #last = { x: 0, y: 0, time: Number.NEGATIVE_INFINITY, count: 0 }

  private constructor(readonly page: Page) {}

  static async start(page: Page): Promise<QuickMouse> {
    await page.clock.install()
    // On a busy machine, this call takes a few seconds to reach the page, and must not be in its past.
    await page.clock.pauseAt(Date.now() + 5_000)
    return new QuickMouse(page)
  }

  /** Clicks a target this time after it has appeared, or after the last click if it was there already. */
  async click(target: Locator, delayMs = 350): Promise<void> {
    await this.waitFor(() => target.isVisible())
    await this.page.clock.runFor(delayMs)
    const box = await target.boundingBox()
    if (!box) throw new Error('The target has disappeared.')
    await this.clickAt(box.x + box.width / 2, box.y + box.height / 2)
  }

  async doubleClick(target: Locator, pauseMs: number, movedPx = 0): Promise<void> {
    await this.click(target, 600)
    await this.clickAgain(pauseMs, movedPx)
  }

  /** Clicks the place of the last click, whatever is there now. */
  async clickAgain(pauseMs: number, movedPx = 0): Promise<void> {
    await this.page.clock.runFor(pauseMs)
    await this.clickAt(this.#last.x + movedPx, this.#last.y)
  }

  async clickAt(x: number, y: number): Promise<void> {
    const { x: lastX, y: lastY, time: lastTime, count } = this.#last
    const time = await this.page.evaluate(() => performance.now())
    const isRepeated = Math.hypot(x - lastX, y - lastY) < 3 && time - lastTime < 500
    const clickCount = isRepeated ? count + 1 : 1
    this.#last = { x, y, time, count: clickCount }
    await this.page.mouse.move(x, y)
    await this.page.mouse.down({ clickCount })
    await this.page.mouse.up({ clickCount })
  }

  async waitFor(isDone: () => boolean | Promise<boolean>): Promise<void> {
    while (!(await isDone())) await this.page.clock.runFor(5)
  }
}

/** A wireless headset takes longer to connect than a change counts as caused by the user. */
export async function connectHeadsetSlowly(page: Page) {
  await page.evaluate(() => {
    const { mediaDevices } = navigator
    const openMicrophone = mediaDevices.getUserMedia.bind(mediaDevices)
    mediaDevices.getUserMedia = async constraints => {
      await new Promise(resolve => setTimeout(resolve, 800))
      return openMicrophone(constraints)
    }
  })
}
