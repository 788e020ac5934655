// Locks that tell all tabs about the state of one. The browser releases them when that tab closes.
import { isStorageBlocked } from '../storage/blocked-storage'
import { noop } from './noop'

/** Distinguishes the locks of this tab from those of others. */
export const TAB_ID = String(Math.random())

/** Holds a lock until the returned function is called. Several tabs can hold the same lock. */
export function holdTabLock(name: string): () => void {
  let release = noop
  const released = new Promise<void>(resolve => {
    release = resolve
  })
  void getLocks()?.request(name, { mode: 'shared' }, () => released)
  return () => release()
}

/** Returns the names of the locks that this tab and the others hold. */
export async function listTabLocks(): Promise<string[]> {
  const { held = [] } = (await getLocks()?.query()) ?? {}
  return held.flatMap(({ name }) => name ?? [])
}

/** Returns undefined if the page isn't served over HTTPS, or if the browser blocks site data. */
export function getLocks(): LockManager | undefined {
  return 'locks' in navigator && !isStorageBlocked ? navigator.locks : undefined
}
