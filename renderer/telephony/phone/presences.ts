// Keeps the presence of parking lots and of colleagues' extensions up to date.
import { atom, getDefaultStore } from 'jotai'
import { createUserLogger } from '@/core/session/use-logger'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { getTrackedLinesAndLots, trackedLinesAndLotsByPbxAtom } from '@/core/settings/tracked-lines-and-lots'
import { PARK_TARGET_PREFIX, PresenceState } from '../sip/presence'
import { getSipClient, sipRegistrationStateAtom } from '../sip/sip-state'
import { wait } from '../sip/timing'

const RENEWAL_MS = 120_000
/** Sending a hundred requests at once would block the page and affect the audio of a call. */
const SUBSCRIPTION_INTERVAL_MS = 20

const store = getDefaultStore()
const logger = createUserLogger('Webphone')

/** Keys are the numbers of parking lots with their prefix, and the uuids of extensions. */
export const presencesAtom = atom<ReadonlyMap<string, PresenceState>>(new Map())

/** Subscribes to the presence of the tracked extensions and parking lots, until the returned function is called. */
export function watchTrackedPresences(): () => void {
  const queuedTargets = new Set<string>()
  let isSubscribing = false
  const subscribeAll = async (targets: string[]) => {
    for (const target of targets) queuedTargets.add(target)
    if (isSubscribing) return
    isSubscribing = true
    // The loop also visits targets that are added while it runs, even if it has visited the same target before.
    for (const target of queuedTargets) {
      queuedTargets.delete(target)
      subscribeToTarget(target)
      await wait(SUBSCRIPTION_INTERVAL_MS)
    }
    isSubscribing = false
  }
  const renewAll = () => subscribeAll(findTargets())
  const subscribeToNew = () => subscribeAll(findTargets().filter(target => !isKnown(target)))
  const timer = setInterval(renewAll, RENEWAL_MS)
  const unsubscribers = [
    store.sub(sipRegistrationStateAtom, renewAll),
    store.sub(trackedLinesAndLotsByPbxAtom, subscribeToNew),
  ]
  return () => {
    queuedTargets.clear()
    for (const unsubscribe of unsubscribers) unsubscribe()
    clearInterval(timer)
    // The next phone may belong to another PBX, whose parking lots have the same numbers.
    store.set(presencesAtom, new Map())
  }
}

export function updatePresence(target: string, presence: PresenceState): void {
  const previous = store.get(presencesAtom).get(target)
  // Each renewal reports the same presence again.
  if (previous === presence) return
  store.set(presencesAtom, presences => new Map(presences).set(target, presence))
  // The PBX has ended the subscription. If it rejects a new one, the next renewal tries again.
  if (previous && presence === PresenceState.Unknown) subscribeToTarget(target)
}

function isKnown(target: string): boolean {
  return (store.get(presencesAtom).get(target) ?? PresenceState.Unknown) !== PresenceState.Unknown
}

function subscribeToTarget(target: string): void {
  if (store.get(sipRegistrationStateAtom) !== 'Registered') return
  try {
    getSipClient()?.watchPresence(target)
  } catch (error) {
    // An invalid target must not prevent the other subscriptions.
    logger.warn(`Cannot follow ${target}`, { error })
  }
}

function findTargets(): string[] {
  const { parkingLots, extensions } = getTrackedLinesAndLots(store.get(userSessionDataAtom).pbxId)
  return [
    ...parkingLots.map(lot => PARK_TARGET_PREFIX + lot.targetNumber),
    ...extensions.flatMap(extension => extension.uuid ?? []),
  ]
}
