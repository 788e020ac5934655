// Tracks unsaved changes in all tabs. Each form holds a lock, which the browser releases when its tab closes.
import { useEffect } from 'react'
import { noop } from './noop'

const LOCK = 'vantri-unsaved'

/** Marks a form as unsaved while it has changes. */
export function useReportUnsavedWork(hasChanges: boolean): void {
  useEffect(() => {
    if (!hasChanges) return
    let release = noop
    const isOver = new Promise<void>(resolve => {
      release = resolve
    })
    void getLocks()?.request(LOCK, { mode: 'shared' }, () => isOver)
    return () => release()
  }, [hasChanges])
}

/** Returns whether any tab has unsaved changes, which a reload would lose. */
export async function hasUnsavedWork(): Promise<boolean> {
  const { held = [] } = (await getLocks()?.query()) ?? {}
  return held.some(({ name }) => name === LOCK)
}

/** Returns undefined if the page isn't served over HTTPS. */
function getLocks(): LockManager | undefined {
  return 'locks' in navigator ? navigator.locks : undefined
}
