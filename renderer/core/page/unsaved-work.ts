// Tracks unsaved changes in all tabs. Each form holds a lock, which the browser releases when its tab closes.
import { useEffect } from 'react'
import { noop } from './noop'

const LOCK_NAME = 'vantri-unsaved'

/**
 * Lets all tabs know about unsaved changes, so that logging out asks first. `useUnsavedChangesGuard` also asks before
 * the page is left.
 */
export function useReportUnsavedWorkToAllTabs(hasChanges: boolean): void {
  useEffect(() => {
    if (!hasChanges) return
    let releaseLock = noop
    const formClosed = new Promise<void>(resolve => {
      releaseLock = resolve
    })
    void getLocks()?.request(LOCK_NAME, { mode: 'shared' }, () => formClosed)
    return () => releaseLock()
  }, [hasChanges])
}

/** Returns whether any tab has unsaved changes, which a reload would lose. */
export async function hasUnsavedWorkInAnyTab(): Promise<boolean> {
  const { held = [] } = (await getLocks()?.query()) ?? {}
  return held.some(({ name }) => name === LOCK_NAME)
}

/** Returns undefined if the page isn't served over HTTPS. */
function getLocks(): LockManager | undefined {
  return 'locks' in navigator ? navigator.locks : undefined
}
