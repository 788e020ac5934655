// Narrow views of the calls: a component is drawn again only when its own part changes.
import { atom, useAtomValue } from 'jotai'
import { useEffect, useRef } from 'react'
import { useAtomSlice } from '@/core/storage/atom-slice'
import type { PhoneCall } from '../../../bridge/calls'
import { activeCallAtom, callListAtom, conferenceAtom, pendingInvitationAtom } from './call-list'
import { type CallMoments, followCallMoments } from './call-moments'
import { type CallGroup, type Conversation, conversationAtom, groupCalls } from './conversation'

// The text stands for the list, so that the list is made anew only when a call comes or goes.
const callUuidTextAtom = atom(get => [...get(callListAtom).keys()].join(' '))
const callUuidsAtom = atom((get): readonly string[] => get(callUuidTextAtom).split(' ').filter(Boolean))

const conferenceViewAtom = atom((get): CallGroup | undefined => {
  const conference = get(conferenceAtom)
  if (!conference) return undefined
  const calls = conference.callUuids.flatMap(callUuid => get(callListAtom).get(callUuid) ?? [])
  return groupCalls(calls, conference.startTime)
})

/** In the order in which they came up. */
export function useCallUuids(): readonly string[] {
  return useAtomValue(callUuidsAtom)
}

export function useCall(callUuid: string): PhoneCall | undefined {
  return useAtomSlice(callListAtom, calls => calls.get(callUuid))
}

export function useActiveCall(): PhoneCall | undefined {
  return useAtomValue(activeCallAtom)
}

export function usePendingInvitation(): PhoneCall | undefined {
  return useAtomValue(pendingInvitationAtom)
}

/** Whom the user is with. */
export function useConversation(): Conversation | undefined {
  return useAtomValue(conversationAtom)
}

/** The calls that are mixed, also while they wait for the user to come back. */
export function useConference(): CallGroup | undefined {
  return useAtomValue(conferenceViewAtom)
}

/** The latest callbacks are called; they need not stay the same. */
export function useCallMoments(moments: CallMoments): void {
  const latest = useRef(moments)
  useEffect(() => {
    latest.current = moments
  })
  useEffect(
    () =>
      followCallMoments({
        onCallStart: () => latest.current.onCallStart?.(),
        onCallEnd: () => latest.current.onCallEnd?.(),
        onFinalCallEnd: () => latest.current.onFinalCallEnd?.(),
      }),
    [],
  )
}
