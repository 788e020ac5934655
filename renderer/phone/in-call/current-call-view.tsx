import { useMemo, useState } from 'react'
import type { CallOrConference } from '@/telephony/calls/call-or-conference'
import { useCallActions } from '@/telephony/calls/use-calls'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { usePhoneEndpoint } from '@/telephony/phone/use-phone-endpoint'
import { setModalState } from '@/ui/dialog/modal-state'
import { getCallerIdentity, getCallerLabel } from '../caller-identity'
import { connectCallers } from '../connect-callers'
import { getMergeableCallUuids } from '../mergeable-calls'
import { useIsPbxConnected } from '../use-is-pbx-connected'
import { InCallView } from './in-call-view'

/** Controls the current call. The calls of a conference are controlled together. */
export function CurrentCallView({ callOrConference }: { callOrConference: CallOrConference }) {
  const [dtmfHistory, setDtmfHistory] = useState('')
  const { state } = usePhoneEndpoint({ onCallEnd: () => setDtmfHistory('') })
  const { phoneCalls, extensions, trackedParkingLots, audioDevices } = state
  const { activeCall, isConference, isMuted, isOnHold } = callOrConference
  const { callUuid, number } = activeCall
  const transferTargets = useMemo(
    () => extensions.filter(extension => extension.number !== number),
    [extensions, number],
  )
  const mergeableCalls = getMergeableCallUuids(phoneCalls.list.callList)
  return (
    <InCallView
      callerNames={callOrConference.calls.map(call => getCallerLabel(call, true)).filter(Boolean)}
      phonenumber={isConference ? undefined : getCallerIdentity(activeCall, true).number}
      actions={useCallActions(callUuid)}
      callStartTime={callOrConference.startTime}
      callStatus={activeCall.status}
      isAwaitingMedia={activeCall.isAwaitingMedia}
      isPbxConnected={useIsPbxConnected()}
      isHoldPending={!isConference && (activeCall.isHoldPending ?? false)}
      isBelowMaxCallLimit={!phoneCalls.isAtMaxCallLimit}
      canMergeCalls={mergeableCalls.length > 1}
      pbxExtensions={transferTargets}
      parkingLots={trackedParkingLots}
      audioInputs={audioDevices.input.devices}
      selectedInput={audioDevices.input.preference}
      audioOutputs={audioDevices.output.devices}
      selectedOutput={audioDevices.output.preference}
      onMuteClick={() =>
        isConference ? phoneActions.toggleMuteConference() : phoneActions.muteCall(callUuid)
      }
      onHoldClick={() =>
        isConference ? phoneActions.toggleHoldConference() : phoneActions.holdCall(callUuid)
      }
      onCallStop={() => (isConference ? phoneActions.endConferenceCall() : phoneActions.endCall(callUuid))}
      onParkCall={lot => phoneActions.parkCall(callUuid, lot)}
      onTransferCall={target => phoneActions.transferCall(callUuid, target)}
      onDialButtonClick={key => {
        void phoneActions.sendDtmf(callUuid, key)
        setDtmfHistory(history => history + key)
      }}
      onInputDeviceChange={phoneActions.switchAudioInput}
      onOutputDeviceChange={phoneActions.switchAudioOutput}
      onNewCall={() => setModalState('callModal', { open: true })}
      onMergeCalls={() => connectCallers(mergeableCalls, phoneActions.mergeCalls)}
      onSplitConference={phoneActions.splitCalls}
      isInConference={isConference}
      {...{ dtmfHistory, isMuted, isOnHold }}
    />
  )
}
