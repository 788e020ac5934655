// One person has one phone, in however many tabs of the browser: each tells the others of its calls and does what
// they ask. A call is told by a lock, which the browser lets go with the tab.
import { getDefaultStore } from 'jotai'
import { noop } from '@/core/page/noop'
import type { PhoneCall } from '../../../bridge/calls'
import { callListAtom, getCalls } from './call-list'
import { isInConversation, isSoftphoneCall } from './call-rules'

/** What a tab can ask of the others. */
interface TabRequests {
  /** Whoever the user talks to is put on hold, but for these calls. */
  hold: { except: readonly string[] }
  /** Nobody has come in the place of these, whom the tab has just put on hold. */
  resume: { callUuids: readonly string[] }
  /** The user doesn't want this call. */
  reject: { callUuid: string; reason?: 'busy' }
  /** A conversation starts in this tab, so the other tabs pause their playback. */
  startConversation: Record<string, never>
}
type Answers = { [Name in keyof TabRequests]: (request: TabRequests[Name]) => void }

interface CallElsewhere {
  lock: string
  callUuid: string
  /** The user's line is open to it. */
  isOpen: boolean
}

const LOCK = 'vantri-call'
const CHANNEL = 'vantri-phone'
/** How long somebody who wants to take the next call waits for the last one to be held. */
const PATIENCE_MS = 5_000

const tab = String(Math.random())
const store = getDefaultStore()

export async function isAnyTabOnCall(): Promise<boolean> {
  return getCalls().size > 0 || (await isOnCallElsewhere())
}

/** Whether another tab has a call. Every tab rings for the same one: that doesn't count. */
export async function isOnCallElsewhere(arrivingCallUuid?: string): Promise<boolean> {
  return (await listCallsElsewhere()).some(call => call.callUuid !== arrivingCallUuid)
}

/** To whom the user's line is open in other tabs. */
export async function findOpenElsewhere(except: readonly string[] = []): Promise<CallElsewhere[]> {
  return (await listCallsElsewhere()).filter(call => call.isOpen && !except.includes(call.callUuid))
}

/** Tells whether nobody in another tab is left on the line. */
export async function holdElsewhere(except: readonly string[]): Promise<boolean> {
  const open = await findOpenElsewhere(except)
  if (open.length === 0) return true
  askOtherTabs('hold', { except })
  // Each is free once its tab lets it go.
  const signal = AbortSignal.timeout(PATIENCE_MS)
  const closings = open.map(({ lock }) => getLocks()?.request(lock, { signal }, noop))
  return Promise.all(closings).then(
    () => true,
    () => false,
  )
}

export function askOtherTabs<Name extends keyof TabRequests>(name: Name, request: TabRequests[Name]): void {
  const channel = new BroadcastChannel(CHANNEL)
  channel.postMessage({ [name]: request })
  channel.close()
}

/** Tells of the softphone's calls, and answers the other tabs. Returns how to stop. */
export function joinOtherTabs(answers: Answers): () => void {
  const channel = new BroadcastChannel(CHANNEL)
  channel.onmessage = ({ data }: MessageEvent<Partial<TabRequests>>) => {
    if (data.hold) answers.hold(data.hold)
    if (data.resume) answers.resume(data.resume)
    if (data.reject) answers.reject(data.reject)
    if (data.startConversation) answers.startConversation(data.startConversation)
  }
  const held = new Map<string, () => void>()
  const follow = (calls: readonly PhoneCall[]) => {
    const locks = new Set(calls.filter(isSoftphoneCall).map(nameLock))
    for (const lock of locks) if (!held.has(lock)) held.set(lock, holdLock(lock))
    for (const [lock, release] of held) {
      if (locks.has(lock)) continue
      held.delete(lock)
      release()
    }
  }
  const unfollow = store.sub(callListAtom, () => follow([...getCalls().values()]))
  follow([...getCalls().values()])
  return () => {
    channel.close()
    unfollow()
    follow([])
  }
}

function nameLock(call: PhoneCall): string {
  return [LOCK, tab, call.callUuid, isInConversation(call) ? 'open' : 'waiting'].join(' ')
}

async function listCallsElsewhere(): Promise<CallElsewhere[]> {
  const { held = [] } = (await getLocks()?.query()) ?? {}
  return held.flatMap(({ name: lock = '' }) => {
    const [kind, owner, callUuid = '', state] = lock.split(' ')
    return kind === LOCK && owner !== tab ? [{ lock, callUuid, isOpen: state === 'open' }] : []
  })
}

function holdLock(name: string): () => void {
  let release = noop
  const isOver = new Promise<void>(resolve => {
    release = resolve
  })
  void getLocks()?.request(name, () => isOver)
  return () => release()
}

/** Pages that were not fetched securely have none. */
function getLocks(): LockManager | undefined {
  return 'locks' in navigator ? navigator.locks : undefined
}
