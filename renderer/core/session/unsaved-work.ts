// Tracks unsaved changes in all tabs. Each form holds a lock, which the browser releases when its tab closes.
import { atom, getDefaultStore } from 'jotai'
import { useEffect } from 'react'
import { holdTabLock, listTabLocks, TAB_ID } from '@/core/page/tab-locks'
import { isReloadingAfterSignOut } from './reload-after-sign-out'

const LOCK_PREFIX = 'vantri-unsaved '
const LOCK_NAME = LOCK_PREFIX + TAB_ID

/** The number of forms and requests of this page that contain unsaved work. */
const unsavedWorkCountAtom = atom(0)
/** Whether this page has unsaved work, which closing it would lose. */
export const hasUnsavedWorkAtom = atom(get => get(unsavedWorkCountAtom) > 0)

/** Lets this page and all other tabs know about unsaved work until the returned function is called. */
function reportUnsavedWork(): () => void {
  const releaseLock = holdTabLock(LOCK_NAME)
  const changeCount = (change: number) => getDefaultStore().set(unsavedWorkCountAtom, count => count + change)
  changeCount(1)
  return () => {
    releaseLock()
    changeCount(-1)
  }
}

/** Lets all tabs know about unsaved changes, so that logging out and switching the PBX ask first. */
export function useReportUnsavedWorkToAllTabs(hasChanges: boolean): void {
  useEffect(() => (hasChanges ? reportUnsavedWork() : undefined), [hasChanges])
}

/**
 * Makes the browser ask before it reloads or closes the page, and all tabs before they log out or switch the PBX, until
 * the returned function is called.
 */
export function protectUnsavedWork(): () => void {
  const stopReport = reportUnsavedWork()
  const handleBeforeUnload = (event: BeforeUnloadEvent) => {
    if (!isReloadingAfterSignOut()) event.preventDefault()
  }
  window.addEventListener('beforeunload', handleBeforeUnload)
  return () => {
    stopReport()
    window.removeEventListener('beforeunload', handleBeforeUnload)
  }
}

/** Protects unsaved work while there is any. `useUnsavedChangesGuard` also asks before another page opens in this tab. */
export function useProtectUnsavedWork(hasChanges: boolean): void {
  useEffect(() => (hasChanges ? protectUnsavedWork() : undefined), [hasChanges])
}

/** Returns whether any tab has unsaved changes, which a reload would lose. */
export async function hasUnsavedWorkInAnyTab(): Promise<boolean> {
  // Browsers that block site data have no locks.
  return getDefaultStore().get(hasUnsavedWorkAtom) || hasUnsavedWorkInOtherTab()
}

/** Returns whether a tab other than this one has unsaved changes. */
export async function hasUnsavedWorkInOtherTab(): Promise<boolean> {
  return (await listTabLocks()).some(name => name.startsWith(LOCK_PREFIX) && name !== LOCK_NAME)
}
