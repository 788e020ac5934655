// A new page is idle for a moment before it has drawn anything: what isn't wanted at once must not begin there.
const FIRST_PICTURE_MS = 500

/** Runs a task that nobody waits for once the page has nothing better to do. */
export function whenIdle(task: () => void): void {
  if ('requestIdleCallback' in window) setTimeout(() => requestIdleCallback(task), FIRST_PICTURE_MS)
  else setTimeout(task, 2_000)
}
