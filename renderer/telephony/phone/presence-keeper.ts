// Keeps what the user watches up to date: parking lots and other people's extensions.
import { atom, getDefaultStore } from 'jotai'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { getPbxAppSettings, pbxSettingsAtom } from '@/core/settings/pbx-settings'
import { PARK_TARGET_PREFIX, type PresenceState } from '../sip/presence'
import { getSipClient, sipRegistrationStateAtom } from '../sip/sip-state'

const RENEWAL_MS = 120_000

const store = getDefaultStore()

/** By what is watched: a parking lot's number with its prefix, or the uuid of an extension. */
export const presencesAtom = atom<ReadonlyMap<string, PresenceState>>(new Map())

/** The result ends it. */
export function keepPresences(): () => void {
  const follow = (targets: string[]) => {
    if (store.get(sipRegistrationStateAtom) !== 'Registered') return
    for (const target of targets) getSipClient()?.followPresence(target)
  }
  const renew = () => follow(findTargets())
  const followNew = () => follow(findTargets().filter(target => !store.get(presencesAtom).has(target)))
  const timer = setInterval(renew, RENEWAL_MS)
  const endings = [store.sub(sipRegistrationStateAtom, renew), store.sub(pbxSettingsAtom, followNew)]
  return () => {
    for (const end of endings) end()
    clearInterval(timer)
  }
}

export function notePresence(target: string, presence: PresenceState): void {
  store.set(presencesAtom, presences => new Map(presences).set(target, presence))
}

function findTargets(): string[] {
  const { parkingLots, extensions } = getPbxAppSettings(store.get(userSessionDataAtom).pbxId)
  return [
    ...parkingLots.map(lot => PARK_TARGET_PREFIX + lot.targetNumber),
    ...extensions.flatMap(extension => extension.uuid ?? []),
  ]
}
