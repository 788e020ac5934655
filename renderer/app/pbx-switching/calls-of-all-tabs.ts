// The tabs of a browser share one session: the PBX that one of them chooses is that of all. So each has to know
// whether somebody talks in another.
import { getDefaultStore } from 'jotai'
import { noop } from '@/core/page/noop'
import { getCalls, hasCallsAtom } from '@/telephony/calls/call-list'

/** Held by every tab as long as it has a call. The browser lets it go with the tab. */
const LOCK = 'vantri-call'

export async function isAnyTabOnCall(): Promise<boolean> {
  if (getCalls().size > 0) return true
  const { held = [] } = (await getLocks()?.query()) ?? {}
  return held.some(({ name }) => name === LOCK)
}

/** Lets the other tabs know of the calls of this one. Returns how to stop. */
export function tellTabsOfCalls(): () => void {
  const store = getDefaultStore()
  let release = noop
  const follow = () => {
    release()
    release = store.get(hasCallsAtom) ? holdLock() : noop
  }
  const unsubscribe = store.sub(hasCallsAtom, follow)
  follow()
  return () => {
    unsubscribe()
    release()
  }
}

function holdLock(): () => void {
  let release = noop
  const isOver = new Promise<void>(resolve => {
    release = resolve
  })
  void getLocks()?.request(LOCK, { mode: 'shared' }, () => isOver)
  return () => release()
}

/** Pages that were not fetched securely have none. */
function getLocks(): LockManager | undefined {
  return 'locks' in navigator ? navigator.locks : undefined
}
