import type { Page } from '@playwright/test'

interface Dragged {
  /** Texts and links. */
  items?: { mimeType: string; data: string }[]
  /** Paths of files and folders on this machine. */
  files?: string[]
}

/** Drags something from outside the browser, and drops it at this position of the page. */
export async function dropFromOutside(
  page: Page,
  { x, y }: { x: number; y: number },
  dragged: Dragged,
): Promise<void> {
  // Only the browser's own protocol can drag a file from this machine.
  const browser = await page.context().newCDPSession(page)
  const data = { dragOperationsMask: 1, items: [], ...dragged } as never
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const) {
    await browser.send('Input.dispatchDragEvent', { type, x, y, data })
  }
  await browser.detach()
}
