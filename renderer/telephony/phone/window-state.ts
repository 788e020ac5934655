// Shares the state of the main window, above all its calls, with the shell and the other windows of the desktop app.
import { atom, getDefaultStore } from 'jotai'
import { removeReadTextsFromPopup } from '@/core/desktop/popup-window'
import { getShellBridge } from '@/core/platform/platform'
import { hasUnsavedWorkAtom } from '@/core/session/unsaved-work'
import { isAgentModeAtom } from '@/core/settings/agent-mode'
import { callPopSettingAtom, isCallPopupEnabled } from '@/core/settings/call-popup'
import { doNotDisturbEndAtom, isBeforeDoNotDisturbEnd } from '@/core/settings/do-not-disturb'
import { appSettingsAtom } from '@/core/settings/stored-settings'
import type { PhoneCall } from '../../../bridge/calls'
import type { SharedVariableName, SharedVariableValue } from '../../../bridge/shared-variables'
import { activeCallUuidAtom, callListAtom, getCalls, pendingInvitationUuidAtom } from '../calls/call-list'
import { isAtMaxCallLimit, isUnansweredInbound, sortCallsByStart } from '../calls/call-rules'
import { getSipClient, sipInstanceAtom, transportConnectionStateAtom } from '../sip/sip-state'

const store = getDefaultStore()

/** Invented calls that preview the popup. They are never shown together with real calls. */
const exampleCallsAtom = atom<readonly PhoneCall[]>([])

/** Shows example calls in the popup until they are dismissed or a real call starts. */
export function previewPopupWithExampleCalls(calls: readonly PhoneCall[]): void {
  if (getCalls().size === 0) store.set(exampleCallsAtom, calls)
}

/** Removes an example call from the popup. Returns whether there was one. */
export function removeExampleCall(callUuid: string): boolean {
  const calls = store.get(exampleCallsAtom)
  const remaining = calls.filter(call => call.callUuid !== callUuid)
  store.set(exampleCallsAtom, remaining)
  return remaining.length < calls.length
}

/**
 * Shares the calls, the state of the phone and whether there is unsaved work with the shell and the popup, until the
 * returned function is called. Does nothing in a browser.
 */
export function startSharingCallState(): () => void {
  const variables = getShellBridge()?.sharedVariables
  if (!variables) return () => {}
  const shared = new Map<string, string>()
  const share = <Name extends SharedVariableName>(name: Name, value: SharedVariableValue<Name>) => {
    const text = JSON.stringify(value)
    if (shared.get(name) === text) return
    shared.set(name, text)
    variables.setValue(name, value)
  }
  const update = () => {
    share('HasUnsavedWork', store.get(hasUnsavedWorkAtom))
    const isDoNotDisturb = isBeforeDoNotDisturbEnd(store.get(doNotDisturbEndAtom))
    // Outbound calls are always shared, because the shell warns the user before quitting ends them.
    const calls = [...getCalls().values()].filter(call => !(isDoNotDisturb && isUnansweredInbound(call)))
    const hasExample = store.get(exampleCallsAtom).length > 0
    if (hasExample && getCalls().size > 0) return endExample()
    share('SipConnected', canTakeCalls())
    share('CallListHidesRinging', isDoNotDisturb)
    share(
      'CallList',
      hasExample ? [...store.get(exampleCallsAtom)] : sortCallsByStart(calls, Number.POSITIVE_INFINITY),
    )
    if (!isCallPopupEnabled()) return
    share('ActiveCallUuid', store.get(activeCallUuidAtom))
    share('PendingInvitationUuid', store.get(pendingInvitationUuidAtom))
    share('IsAtMaxCallLimit', isAtMaxCallLimit(getCalls()))
  }
  update()
  const unsubscribers = [
    hasUnsavedWorkAtom,
    callListAtom,
    exampleCallsAtom,
    doNotDisturbEndAtom,
    activeCallUuidAtom,
    pendingInvitationUuidAtom,
    appSettingsAtom,
    isAgentModeAtom,
    callPopSettingAtom,
    transportConnectionStateAtom,
    sipInstanceAtom,
  ].map(watchedAtom => store.sub(watchedAtom, update))
  return () => {
    for (const unsubscribe of unsubscribers) unsubscribe()
    // The forms are unmounted right after this.
    share('HasUnsavedWork', false)
  }
}

/** Ends the example. The subscriptions then share the real calls. */
function endExample(): void {
  store.set(exampleCallsAtom, [])
  void removeReadTextsFromPopup(text => text.isExample === true)
}

/** Returns whether the user can take calls. Agents without a softphone use their desk phone. */
function canTakeCalls(): boolean {
  const { webPhone } = store.get(appSettingsAtom)
  return webPhone.isEnabled ? getSipClient()?.isConnected() === true : store.get(isAgentModeAtom)
}
