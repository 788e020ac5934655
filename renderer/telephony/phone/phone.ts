// Starts the softphone and everything that runs while a window has one.
import { getDefaultStore } from 'jotai'
import { AuthEventType } from '@/core/events/auth-events'
import { CallStartEventType } from '@/core/events/call-start-events'
import { EmitterService } from '@/core/events/event-bus'
import { isDesktopApp } from '@/core/platform/platform'
import type { ApiFamilies } from '@/core/service/api-families'
import { createUserLogger } from '@/core/session/use-logger'
import { ownAgentStatusAtom } from '../agent-queue/agent-status'
import { getCalls } from '../calls/call-list'
import { hasCallEnded, isSoftphoneCall } from '../calls/call-rules'
import { shareCallsWithOtherTabs } from '../calls/other-tabs'
import { sipConnectionRefreshAtom } from '../sip/sip-state'
import { rejectCallRejectedInOtherTab } from './actions/answering'
import { holdOtherCallsInThisTab, setHold } from './actions/holding'
import { CallAudioRouter } from './call-audio-router'
import { handleIncomingInvite } from './invitations'
import { PhoneConnection } from './phone-connection'
import { updatePresence, watchTrackedPresences } from './presences'
import {
  handleCallProgress,
  handleSipSessionState,
  removeCallsOfReplacedClient,
  removeCallsWithoutSipSession,
} from './session-events'
import { startRemovingStuckCalls } from './stuck-calls'

interface PhoneOptions {
  api: ApiFamilies
  /** The extension for which the phone registers. */
  extensionId: number
  /** The id of the audio element that plays all calls. */
  audioElementId: string
}

const store = getDefaultStore()
const logger = createUserLogger('Webphone')

/** Starts the phone. The returned function stops it. */
export function startPhone({ api, extensionId, audioElementId }: PhoneOptions): () => void {
  // A request to reconnect from before the start would hide all later ones, because the value would not change.
  store.set(sipConnectionRefreshAtom, false)
  const callAudio = new CallAudioRouter(audioElementId)
  const connection = new PhoneConnection({
    api,
    extensionId,
    microphone: callAudio.microphone,
    callEvents: {
      onInvite: handleIncomingInvite,
      onCallStateChange: handleSipSessionState,
      onCallProgress: handleCallProgress,
      onPresenceChange: updatePresence,
    },
    onReplaced: removeCallsOfReplacedClient,
  })
  const controller = new AbortController()
  const { signal } = controller
  window.addEventListener('beforeunload', confirmLeaving, { signal })
  // Only now is it certain that the user leaves the page. The browser's back button may restore it from a cache.
  window.addEventListener('pagehide', () => connection.disconnect(), { signal })
  window.addEventListener('pageshow', ({ persisted }) => persisted && connection.reconnect(), { signal })
  const cleanups = [
    EmitterService.subscribe({
      eventType: AuthEventType.USER_LOGGED_OUT,
      callback: () => {
        connection.close()
        // The page is about to be unloaded, and must not ask whether to end a call.
        removeCallsWithoutSipSession()
      },
    }),
    store.sub(sipConnectionRefreshAtom, () => {
      if (!store.get(sipConnectionRefreshAtom)) return
      store.set(sipConnectionRefreshAtom, false)
      connection.reconnect()
    }),
    // This subscription keeps the status up to date for the rules in `second-calls.ts`.
    store.sub(ownAgentStatusAtom, () => {}),
    shareCallsWithOtherTabs({
      hold: ({ except }) => void holdOtherCallsInThisTab(except),
      resume: ({ callUuids }) => {
        for (const callUuid of callUuids) void setHold(callUuid, false)
      },
      reject: ({ callUuid, reason }) => void rejectCallRejectedInOtherTab(callUuid, reason),
      startConversation: () => EmitterService.emit(CallStartEventType.CONVERSATION_STARTED),
    }),
    startRemovingStuckCalls(),
    watchTrackedPresences(),
    () => controller.abort(),
    () => connection.close(),
    () => callAudio.close(),
  ]
  return () => {
    for (const cleanUp of cleanups) cleanUp()
    removeCallsWithoutSipSession()
  }
}

function confirmLeaving(event: BeforeUnloadEvent): void {
  const calls = [...getCalls().values()].filter(call => isSoftphoneCall(call) && !hasCallEnded(call))
  if (calls.length === 0) return
  logger.warn('App closing with calls still in callList', {
    calls: calls.map(({ callUuid, status }) => ({ callUuid, status })),
  })
  // In the desktop app, the shell asks the user whether to quit.
  if (!isDesktopApp()) event.preventDefault()
}
