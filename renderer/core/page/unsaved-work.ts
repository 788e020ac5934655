// What is half written, in whatever tab: a lock tells of it, which the browser lets go with the tab.
import { useEffect } from 'react'
import { noop } from './noop'

const LOCK = 'vantri-unsaved'

/** For whoever shows a form, as long as it has changes. */
export function useUnsavedWork(hasChanges: boolean): void {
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

/** Whether something would be lost if every tab were to load anew. */
export async function hasUnsavedWork(): Promise<boolean> {
  const { held = [] } = (await getLocks()?.query()) ?? {}
  return held.some(({ name }) => name === LOCK)
}

/** Pages that were not fetched securely have none. */
function getLocks(): LockManager | undefined {
  return 'locks' in navigator ? navigator.locks : undefined
}
