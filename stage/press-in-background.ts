import type { Locator } from '@playwright/test'

/**
 * Presses a button as soon as it accepts clicks, and returns the time. Unlike Playwright's own click, this doesn't wait
 * for animation frames, because a window in the background may render none.
 */
export function pressInBackground(button: Locator): Promise<number> {
  return button.evaluate(async (element: HTMLElement) => {
    while (getComputedStyle(element).pointerEvents === 'none') {
      await new Promise(resolve => setTimeout(resolve, 20))
    }
    element.click()
    return Date.now()
  })
}
