// Tracks unsaved changes in all tabs. Each form holds a lock, which the browser releases when its tab closes.
import { useEffect } from 'react'
import { noop } from '@/core/page/noop'
import { isReloadingAfterSignOut } from './reload-after-sign-out'

const LOCK_NAME = 'vantri-unsaved'

/** Lets all tabs know about unsaved changes, so that logging out asks first. */
export function useReportUnsavedWorkToAllTabs(hasChanges: boolean): void {
  useEffect(() => (hasChanges ? reportUnsavedWorkToAllTabs() : undefined), [hasChanges])
}

function reportUnsavedWorkToAllTabs(): () => void {
  let releaseLock = noop
  const workDone = new Promise<void>(resolve => {
    releaseLock = resolve
  })
  void getLocks()?.request(LOCK_NAME, { mode: 'shared' }, () => workDone)
  return () => releaseLock()
}

/**
 * Makes the browser ask before it reloads or closes the page, and all tabs before they log out, until the returned
 * function is called.
 */
export function protectUnsavedWork(): () => void {
  const stopReport = reportUnsavedWorkToAllTabs()
  const handleBeforeUnload = (event: BeforeUnloadEvent) => {
    if (!isReloadingAfterSignOut()) event.preventDefault()
  }
  window.addEventListener('beforeunload', handleBeforeUnload)
  return () => {
    stopReport()
    window.removeEventListener('beforeunload', handleBeforeUnload)
  }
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
