// The complete state of the phone and its actions, for one component. Components that show a single call or value use
// the hooks in `calls/use-calls.ts`, which cause fewer rerenders.
import { useAtomValue } from 'jotai'
import { useMemo } from 'react'
import { usePbxLineExtensions } from '@/core/records/extensions'
import type { Extension } from '@/core/service/extensions'
import { useUserSession } from '@/core/session/use-user-session'
import { useSpeedDials } from '@/core/settings/speed-dials'
import { useTrackedLinesAndLots } from '@/core/settings/tracked-lines-and-lots'
import { useAudioSettings } from '../audio/use-audio-settings'
import type { SoftphoneCallListeners } from '../calls/call-events'
import { callListAtom } from '../calls/call-list'
import { isAtMaxCallLimit } from '../calls/call-rules'
import {
  useConferenceCallState,
  useCurrentCall,
  usePendingInvitation,
  useSoftphoneCallListeners,
} from '../calls/use-calls'
import { PARK_TARGET_PREFIX } from '../sip/presence'
import { sipRegistrationErrorAtom } from '../sip/sip-state'
import { phoneActions } from './phone-actions'
import { webphoneStatusAtom } from './phone-status'
import { presencesAtom } from './presences'

const HOUR_MS = 60 * 60_000
/**
 * One shared array keeps its identity between renders. A new empty array each time would rerun
 * effects that depend on the lines, such as the one in `useSipHandler` that updates the tracked
 * line details.
 */
const NO_LINES: Extension[] = []

/**
 * Combines the hooks of the calls, audio, presence and settings into one object. A component that
 * uses it rerenders when any of these parts changes, even if it reads only one of them.
 */
export function usePhoneEndpoint(listeners: SoftphoneCallListeners = {}) {
  useSoftphoneCallListeners(listeners)
  const callList = useAtomValue(callListAtom)
  const conference = useConferenceCallState()
  const pendingInvitation = usePendingInvitation()
  const { output, input } = useAudioSettings()
  // Several hooks are called inside this literal, so its properties must stay unconditional: React
  // needs the same hooks in the same order at each render.
  const state = {
    phoneStatus: useAtomValue(webphoneStatusAtom),
    phoneCalls: {
      active: { activeCall: useCurrentCall() },
      list: { callList },
      conference: {
        conferencedCalls: conference?.calls,
        startTime: conference?.startTime,
        isMuted: conference?.isMuted ?? false,
        isOnHold: conference?.isOnHold ?? false,
      },
      invite: { pendingInvitation, pendingInvitationUuid: pendingInvitation?.callUuid ?? null },
      isAtMaxCallLimit: isAtMaxCallLimit(callList),
    },
    extensions: useAllPbxLines(),
    trackedParkingLots: useTrackedParkingLots(),
    trackedExtensions: useTrackedExtensions(),
    registrationError: useAtomValue(sipRegistrationErrorAtom),
    audioDevices: {
      output: { devices: output.devices, preference: output.preference[0] },
      input: { devices: input.devices, preference: input.preference[0] },
    },
    speedDial: useSpeedDials(),
  }
  // The state is a new object at each render and can't serve as an effect dependency, whereas the
  // actions are one module-level object that stays the same.
  return { state, actions: phoneActions }
}

/** Returns the lines of all users of the PBX. Empty until they are loaded. */
export function useAllPbxLines(): Extension[] {
  const pbxId = useUserSession(session => session.pbxId)
  // The 0 only satisfies the parameter type while the PBX is unknown, because the query is
  // disabled until there is an id. Results count as fresh for an hour and stay cached for an hour
  // after their last use.
  const { data } = usePbxLineExtensions({
    pbxId: pbxId ?? 0,
    options: { enabled: pbxId !== undefined, staleTime: HOUR_MS, gcTime: HOUR_MS },
  })
  return data?.results ?? NO_LINES
}

/** Returns the parking lots with their presence, once the PBX has reported it. */
export function useTrackedParkingLots() {
  const { parkingLots } = useTrackedLinesAndLots(useUserSession(session => session.pbxId))
  const presences = useAtomValue(presencesAtom)
  // Presences are keyed by prefix and number for lots, so lot 701 is found under
  // `PARK_TARGET_PREFIX` followed by 701. The array is rebuilt if the presence map is replaced,
  // even when the change concerns another target.
  return useMemo(
    () =>
      parkingLots.map(lot => ({ ...lot, presence: presences.get(PARK_TARGET_PREFIX + lot.targetNumber) })),
    [parkingLots, presences],
  )
}

function useTrackedExtensions() {
  const { extensions } = useTrackedLinesAndLots(useUserSession(session => session.pbxId))
  const presences = useAtomValue(presencesAtom)
  // Extensions are looked up by their plain uuid, without the prefix that lots need. The presence
  // is undefined for an extension that has no entry in the map.
  return useMemo(
    () => extensions.map(extension => ({ ...extension, presence: presences.get(extension.uuid ?? '') })),
    [extensions, presences],
  )
}
