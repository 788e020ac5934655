// The thread that is open on the texts page, and whether the user is looking at it.
import { atom, getDefaultStore } from 'jotai'
import { useEffect, useSyncExternalStore } from 'react'
import { holdTabLock, listTabLocks } from '@/core/page/tab-locks'
import { isListCoveringDetailsAtom } from '@/ui/list/list-panel'

export const openThreadIdAtom = atom<number | undefined>(undefined)

const uncoveredThreadIdAtom = atom(get =>
  get(isListCoveringDetailsAtom) ? undefined : get(openThreadIdAtom),
)

const store = getDefaultStore()

export function setOpenThreadId(threadId: number | undefined): void {
  store.set(openThreadIdAtom, threadId)
}

/**
 * Returns whether a thread is open and the user is looking at it. Messages received in it then count as read. Beside
 * another program the window is visible too, but the user may not notice them.
 */
export function isThreadOpen(threadId: number): boolean {
  const isLooking = document.visibilityState === 'visible' && document.hasFocus()
  return isLooking && store.get(uncoveredThreadIdAtom) === threadId
}

/** Returns `isThreadOpen`. While it is true, the other tabs know about it. */
export function useIsThreadOpen(threadId: number): boolean {
  const isOpen = useSyncExternalStore(watchOpenThread, () => isThreadOpen(threadId))
  useEffect(() => {
    if (isOpen) return holdTabLock(getLockName(threadId))
  }, [isOpen, threadId])
  return isOpen
}

export async function isThreadOpenInAnyTab(threadId: number): Promise<boolean> {
  return (await listTabLocks()).includes(getLockName(threadId))
}

const getLockName = (threadId: number) => `vantri-open-thread ${threadId}`

function watchOpenThread(onChange: () => void): () => void {
  const unsubscribe = store.sub(uncoveredThreadIdAtom, onChange)
  const listeners = new AbortController()
  const { signal } = listeners
  document.addEventListener('visibilitychange', onChange, { signal })
  window.addEventListener('focus', onChange, { signal })
  window.addEventListener('blur', onChange, { signal })
  return () => {
    unsubscribe()
    listeners.abort()
  }
}
