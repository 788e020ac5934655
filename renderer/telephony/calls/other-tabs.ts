// Coordinates the calls of all tabs of a browser, because a user can only talk on one phone. Each tab holds a lock for
// each call that was started or answered there, which the browser releases when the tab closes. The tabs send each other
// requests.
import { getDefaultStore } from 'jotai'
import { noop } from '@/core/page/noop'
import { getLocks, holdTabLock, listTabLocks, TAB_ID } from '@/core/page/tab-locks'
import type { PhoneCall } from '../../../bridge/calls'
import { callListAtom, getCalls } from './call-list'
import { isConnectedNotOnHold, isSoftphoneCall, isUnansweredInbound } from './call-rules'

/** Requests to the other tabs. */
interface TabRequests {
  /** Put all calls on hold except these. */
  hold: { except: readonly string[] }
  /** Resume these calls of other tabs. They were put on hold for a new call, which was not connected. */
  resume: { callUuids: readonly string[] }
  /** Reject this call: the user has rejected it in this tab. */
  reject: { callUuid: string; reason?: 'busy' }
  /** A conversation starts in this tab, so the other tabs pause their playback. */
  startConversation: Record<string, never>
}
type RequestHandlers = { [Name in keyof TabRequests]: (request: TabRequests[Name]) => void }

interface CallInOtherTab {
  lock: string
  callUuid: string
  /** Whether the call is connected and not on hold. */
  isOpen: boolean
}

const LOCK = 'vantri-call'
const CHANNEL = 'vantri-phone'
/** The longest time to wait for other tabs to put their calls on hold. */
const HOLD_TIMEOUT_MS = 5_000

const store = getDefaultStore()

export async function isAnyTabOnCall(): Promise<boolean> {
  return getCalls().size > 0 || (await isOtherTabOnCall())
}

/** Returns whether the user has started or answered a call in another tab. */
export async function isOtherTabOnCall(): Promise<boolean> {
  return (await listCallsInOtherTabs()).length > 0
}

/** Returns the calls of other tabs that are connected and not on hold. */
export async function findUnheldCallsInOtherTabs(except: readonly string[] = []): Promise<CallInOtherTab[]> {
  return (await listCallsInOtherTabs()).filter(call => call.isOpen && !except.includes(call.callUuid))
}

/** Puts the calls of other tabs on hold. Resolves to false if one is still connected after the timeout. */
export async function holdCallsInOtherTabs(except: readonly string[]): Promise<boolean> {
  const open = await findUnheldCallsInOtherTabs(except)
  if (open.length === 0) return true
  sendToOtherTabs('hold', { except })
  // A tab releases the lock when the call is on hold.
  const signal = AbortSignal.timeout(HOLD_TIMEOUT_MS)
  const releasedLocks = open.map(({ lock }) => getLocks()?.request(lock, { signal }, noop))
  return Promise.all(releasedLocks).then(
    () => true,
    () => false,
  )
}

export function sendToOtherTabs<Name extends keyof TabRequests>(
  name: Name,
  request: TabRequests[Name],
): void {
  const channel = new BroadcastChannel(CHANNEL)
  channel.postMessage({ [name]: request })
  channel.close()
}

/**
 * Publishes the softphone calls of this tab and handles the requests of the others, until the returned function is
 * called.
 */
export function shareCallsWithOtherTabs(handlers: RequestHandlers): () => void {
  const channel = new BroadcastChannel(CHANNEL)
  channel.onmessage = ({ data }: MessageEvent<Partial<TabRequests>>) => {
    if (data.hold) handlers.hold(data.hold)
    if (data.resume) handlers.resume(data.resume)
    if (data.reject) handlers.reject(data.reject)
    if (data.startConversation) handlers.startConversation(data.startConversation)
  }
  const releaseFunctions = new Map<string, () => void>()
  const updateLocks = (calls: readonly PhoneCall[]) => {
    const locks = new Set(calls.filter(isOfThisTab).map(getLockName))
    for (const lock of locks) if (!releaseFunctions.has(lock)) releaseFunctions.set(lock, holdTabLock(lock))
    for (const [lock, release] of releaseFunctions) {
      if (locks.has(lock)) continue
      releaseFunctions.delete(lock)
      release()
    }
  }
  const unsubscribe = store.sub(callListAtom, () => updateLocks([...getCalls().values()]))
  updateLocks([...getCalls().values()])
  return () => {
    channel.close()
    unsubscribe()
    updateLocks([])
  }
}

/**
 * Returns whether only this tab has the call. An incoming call rings in all tabs, but the PBX may give it another uuid in
 * each of them. They would take each other's call for a second one, and reject it.
 */
function isOfThisTab(call: PhoneCall): boolean {
  return isSoftphoneCall(call) && !isUnansweredInbound(call)
}

function getLockName(call: PhoneCall): string {
  return [LOCK, TAB_ID, call.callUuid, isConnectedNotOnHold(call) ? 'open' : 'waiting'].join(' ')
}

async function listCallsInOtherTabs(): Promise<CallInOtherTab[]> {
  return (await listTabLocks()).flatMap(lock => {
    const [kind, owner, callUuid = '', state] = lock.split(' ')
    return kind === LOCK && owner !== TAB_ID ? [{ lock, callUuid, isOpen: state === 'open' }] : []
  })
}
