// The desktop app's other windows, and the shell itself, learn here about the calls of the main window.
import { getDefaultStore } from 'jotai'
import { getBridge } from '@/core/platform/platform'
import { callPopSettingAtom, isCallPopEnabled } from '@/core/settings/call-pop'
import { isDoNotDisturbOn } from '@/core/settings/do-not-disturb'
import { appSettingsAtom } from '@/core/settings/stored-settings'
import type { SharedValue, SharedVariable } from '../../../bridge/shared-variables'
import { activeCallUuidAtom, callListAtom, getCalls, pendingInvitationUuidAtom } from '../calls/call-list'
import { isAtMaxCallLimit, isUnansweredInbound, sortByStart } from '../calls/call-rules'
import { getSipClient, sipInstanceAtom, transportConnectionStateAtom } from '../sip/sip-state'

const store = getDefaultStore()

/** The result ends it. In a browser there is nobody to tell. */
export function shareCallState(): () => void {
  const variables = getBridge()?.sharedVariables
  if (!variables) return () => {}
  const shared = new Map<string, string>()
  const share = <Name extends SharedVariable>(name: Name, value: SharedValue<Name>) => {
    const text = JSON.stringify(value)
    if (shared.get(name) === text) return
    shared.set(name, text)
    variables.setValue(name, value)
  }
  const update = () => {
    const isUndisturbed = isDoNotDisturbOn(store.get(appSettingsAtom).webPhone.doNotDisturbTimestamp)
    // Whom the user calls stays: the shell asks before a quit cuts them off.
    const calls = [...getCalls().values()].filter(call => !(isUndisturbed && isUnansweredInbound(call)))
    share('SipConnected', canSteerCalls())
    share('CallListHidesRinging', isUndisturbed)
    share('CallList', sortByStart(calls, Number.POSITIVE_INFINITY))
    if (!isCallPopEnabled()) return
    share('ActiveCallUuid', store.get(activeCallUuidAtom))
    share('PendingInvitationUuid', store.get(pendingInvitationUuidAtom))
    share('IsAtMaxCallLimit', isAtMaxCallLimit(getCalls()))
  }
  update()
  const endings = [
    callListAtom,
    activeCallUuidAtom,
    pendingInvitationUuidAtom,
    appSettingsAtom,
    callPopSettingAtom,
    transportConnectionStateAtom,
    sipInstanceAtom,
  ].map(followed => store.sub(followed, update))
  return () => {
    for (const end of endings) end()
  }
}

/** Agents without a softphone take their calls on the desk phone. */
function canSteerCalls(): boolean {
  const { webPhone, callCenter } = store.get(appSettingsAtom)
  return webPhone.isEnabled ? getSipClient()?.isConnected() === true : callCenter.isEnabled
}
