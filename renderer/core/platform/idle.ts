const LONGEST_WAIT_MS = 3_000

let firstPicture: Promise<void> | undefined

/**
 * Runs a task that nobody waits for once the page has nothing better to do. A new page is idle for a moment before
 * it has drawn anything: what isn't wanted at once must not begin there.
 */
export function whenIdle(task: () => void): void {
  if ('requestIdleCallback' in window) {
    firstPicture ??= waitForFirstPicture()
    void firstPicture.then(() => requestIdleCallback(task))
  } else setTimeout(task, 2_000)
}

/** A page that nobody looks at draws none. */
function waitForFirstPicture(): Promise<void> {
  return new Promise(resolve => {
    setTimeout(resolve, LONGEST_WAIT_MS)
    new PerformanceObserver((_entries, observer) => {
      observer.disconnect()
      resolve()
    }).observe({ type: 'paint', buffered: true })
  })
}
