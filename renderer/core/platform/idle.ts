const FIRST_PAINT_TIMEOUT_MS = 3_000

let firstPaint: Promise<void> | undefined

/**
 * Runs a task that isn't urgent when the page is idle, and not before the first paint. A new page is briefly idle
 * before it has rendered anything, and tasks at that time would delay the first paint.
 */
export function runWhenIdle(task: () => void): void {
  if ('requestIdleCallback' in window) {
    firstPaint ??= waitForFirstPaint()
    void firstPaint.then(() => requestIdleCallback(task))
  } else setTimeout(task, 2_000)
}

/** Resolves after the first paint, or after a timeout, because hidden pages are never painted. */
function waitForFirstPaint(): Promise<void> {
  return new Promise(resolve => {
    setTimeout(resolve, FIRST_PAINT_TIMEOUT_MS)
    new PerformanceObserver((_entries, observer) => {
      observer.disconnect()
      resolve()
    }).observe({ type: 'paint', buffered: true })
  })
}
