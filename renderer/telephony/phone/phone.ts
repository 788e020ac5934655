// The softphone at work: everything that lives while a window has one.
import { getDefaultStore } from 'jotai'
import { AuthEventType } from '@/core/events/auth-events'
import { CallEventType } from '@/core/events/call-events'
import { EmitterService } from '@/core/events/event-bus'
import { isDesktopApp } from '@/core/platform/platform'
import type { ApiFamilies } from '@/core/service/api-families'
import { createUserLogger } from '@/core/session/use-logger'
import { agentStatusAtom } from '../agent-queue/agent-status'
import { getCalls } from '../calls/call-list'
import { hasEnded, isSoftphoneCall } from '../calls/call-rules'
import { joinOtherTabs } from '../calls/other-tabs'
import { sipConnectionRefreshAtom } from '../sip/sip-state'
import { rejectWithOtherTab } from './actions/answering'
import { holdOthersHere, setHold } from './actions/holding'
import { CallSound } from './call-sound'
import { takeInvitation } from './invitations'
import { PhoneConnection } from './phone-connection'
import { keepPresences, notePresence } from './presence-keeper'
import { dropCallsWithoutSession, dropReplacedCalls, followProgress, followSession } from './session-events'
import { watchStuckCalls } from './stuck-calls'

interface PhoneOptions {
  api: ApiFamilies
  /** The line that the user acts as. */
  extensionId: number
  /** The one element that plays the calls. */
  audioElementId: string
}

const store = getDefaultStore()
const logger = createUserLogger('Webphone')

/** The result takes the phone down. */
export function startPhone({ api, extensionId, audioElementId }: PhoneOptions): () => void {
  // Asked for while there was no phone: it would hide every later request.
  store.set(sipConnectionRefreshAtom, false)
  const sound = new CallSound(audioElementId)
  const connection = new PhoneConnection({
    api,
    extensionId,
    microphone: sound.microphone,
    callEvents: {
      onInvite: takeInvitation,
      onCallStateChange: followSession,
      onCallProgress: followProgress,
      onPresenceChange: notePresence,
    },
    onReplaced: dropReplacedCalls,
  })
  const leaving = new AbortController()
  const { signal } = leaving
  window.addEventListener('beforeunload', askBeforeLeaving, { signal })
  // Only now does the page really go, and even so the browser's back button may bring it back.
  window.addEventListener('pagehide', () => connection.leave(), { signal })
  window.addEventListener('pageshow', ({ persisted }) => persisted && connection.reconnect(), { signal })
  const endings = [
    EmitterService.subscribe({
      eventType: AuthEventType.USER_LOGGED_OUT,
      callback: () => {
        connection.close()
        // The page is about to go: nobody is asked again whether to leave a call.
        dropCallsWithoutSession()
      },
    }),
    store.sub(sipConnectionRefreshAtom, () => {
      if (!store.get(sipConnectionRefreshAtom)) return
      store.set(sipConnectionRefreshAtom, false)
      connection.reconnect()
    }),
    // The rules for second calls ask for it at any time.
    store.sub(agentStatusAtom, () => {}),
    joinOtherTabs({
      hold: ({ except }) => void holdOthersHere(except),
      resume: ({ callUuids }) => {
        for (const callUuid of callUuids) void setHold(callUuid, false)
      },
      reject: ({ callUuid, reason }) => void rejectWithOtherTab(callUuid, reason),
      startConversation: () => EmitterService.emit(CallEventType.CONVERSATION_STARTED),
    }),
    watchStuckCalls(),
    keepPresences(),
    () => leaving.abort(),
    () => connection.close(),
    () => sound.close(),
  ]
  return () => {
    for (const end of endings) end()
    dropCallsWithoutSession()
  }
}

function askBeforeLeaving(event: BeforeUnloadEvent): void {
  const calls = [...getCalls().values()].filter(call => isSoftphoneCall(call) && !hasEnded(call))
  if (calls.length === 0) return
  logger.warn('App closing with calls still in callList', {
    calls: calls.map(({ callUuid, status }) => ({ callUuid, status })),
  })
  // The desktop shell asks in its own way.
  if (!isDesktopApp()) event.preventDefault()
}
