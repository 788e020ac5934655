// Keeps what the user watches up to date: parking lots and other people's extensions.
import { atom, getDefaultStore } from 'jotai'
import { createUserLogger } from '@/core/session/use-logger'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { getPbxAppSettings, pbxSettingsAtom } from '@/core/settings/pbx-settings'
import { PARK_TARGET_PREFIX, PresenceState } from '../sip/presence'
import { getSipClient, sipRegistrationStateAtom } from '../sip/sip-state'
import { wait } from '../sip/timing'

const RENEWAL_MS = 120_000
/** A hundred at once would hold up the page, and a call in it. */
const PAUSE_MS = 20

const store = getDefaultStore()
const logger = createUserLogger('Webphone')

/** By what is watched: a parking lot's number with its prefix, or the uuid of an extension. */
export const presencesAtom = atom<ReadonlyMap<string, PresenceState>>(new Map())

/** The result ends it. */
export function keepPresences(): () => void {
  const waiting = new Set<string>()
  const follow = async (targets: string[]) => {
    const isAtIt = waiting.size > 0
    for (const target of targets) waiting.add(target)
    if (isAtIt) return
    // Meets also those that are added meanwhile.
    for (const target of waiting) {
      followOne(target)
      await wait(PAUSE_MS)
      waiting.delete(target)
    }
  }
  const renew = () => follow(findTargets())
  const followNew = () => follow(findTargets().filter(target => !isKnown(target)))
  const timer = setInterval(renew, RENEWAL_MS)
  const endings = [store.sub(sipRegistrationStateAtom, renew), store.sub(pbxSettingsAtom, followNew)]
  return () => {
    waiting.clear()
    for (const end of endings) end()
    clearInterval(timer)
    // The next phone may belong to another PBX, whose lots have the same numbers.
    store.set(presencesAtom, new Map())
  }
}

export function notePresence(target: string, presence: PresenceState): void {
  const previous = store.get(presencesAtom).get(target)
  // Each renewal repeats what is known.
  if (previous === presence) return
  store.set(presencesAtom, presences => new Map(presences).set(target, presence))
  // The PBX has stopped telling of it. If it refuses to go on, the next renewal asks again.
  if (previous && presence === PresenceState.Unknown) followOne(target)
}

function isKnown(target: string): boolean {
  return (store.get(presencesAtom).get(target) ?? PresenceState.Unknown) !== PresenceState.Unknown
}

function followOne(target: string): void {
  if (store.get(sipRegistrationStateAtom) !== 'Registered') return
  try {
    getSipClient()?.followPresence(target)
  } catch (error) {
    // A number without an address must not keep the others from being followed.
    logger.warn(`Cannot follow ${target}`, { error })
  }
}

function findTargets(): string[] {
  const { parkingLots, extensions } = getPbxAppSettings(store.get(userSessionDataAtom).pbxId)
  return [
    ...parkingLots.map(lot => PARK_TARGET_PREFIX + lot.targetNumber),
    ...extensions.flatMap(extension => extension.uuid ?? []),
  ]
}
