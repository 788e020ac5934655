import { useState } from 'react'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { usePhoneEndpoint } from '@/telephony/phone/use-phone-endpoint'
import { useOnlineStatus } from '@/telephony/realtime/connection-status'
import { setModalState } from '@/ui/dialog/modal-state'
import type { PhoneCall } from '../../../shell/bridge/contract'
import { getCallerIdentity } from '../caller-identity'
import { findJoinableCalls } from '../joinable-calls'
import { InCallView } from './in-call-view'

/** Steers the active call, or all calls of the conference as one. */
export function CurrentCallView({ activeCall }: { activeCall: PhoneCall }) {
  const [dtmfHistory, setDtmfHistory] = useState('')
  const { state } = usePhoneEndpoint({ onCallEnd: () => setDtmfHistory('') })
  const { phoneStatus, phoneCalls, extensions, trackedParkingLots, audioDevices } = state
  const { callUuid } = activeCall
  const { conferencedCalls = [], ...conference } = phoneCalls.conference
  const isInConference = conferencedCalls.length > 1
  const { isMuted, isOnHold, startTime } = isInConference ? conference : activeCall
  const joinable = findJoinableCalls(phoneCalls.list.callList)
  return (
    <InCallView
      callerNames={(isInConference ? conferencedCalls : [activeCall]).map(getName).filter(Boolean)}
      phonenumber={isInConference ? undefined : getCallerIdentity(activeCall, true).number}
      callStartTime={startTime}
      callStatus={phoneStatus}
      isOnline={useOnlineStatus()}
      isHoldPending={!isInConference && (activeCall.isHoldPending ?? false)}
      isBelowMaxCallLimit={!phoneCalls.isAtMaxCallLimit}
      canMergeCalls={joinable.length > 1}
      pbxExtensions={extensions}
      parkingLots={trackedParkingLots}
      audioInputs={audioDevices.input.devices}
      selectedInput={audioDevices.input.preference}
      audioOutputs={audioDevices.output.devices}
      selectedOutput={audioDevices.output.preference}
      onMuteClick={() =>
        isInConference ? phoneActions.toggleMuteConference() : phoneActions.muteCall(callUuid)
      }
      onHoldClick={() =>
        isInConference ? phoneActions.toggleHoldConference() : phoneActions.holdCall(callUuid)
      }
      onCallStop={() => (isInConference ? phoneActions.endConferenceCall() : phoneActions.endCall(callUuid))}
      onParkCall={lot => phoneActions.parkCall(callUuid, lot)}
      onTransferCall={target => phoneActions.transferCall(callUuid, target)}
      onDialButtonClick={key => {
        void phoneActions.sendDtmf(callUuid, key)
        setDtmfHistory(history => history + key)
      }}
      onInputDeviceChange={phoneActions.switchAudioInput}
      onOutputDeviceChange={phoneActions.switchAudioOutput}
      onNewCall={() => setModalState('callModal', { open: true })}
      onMergeCalls={() => phoneActions.mergeCalls(joinable)}
      onSplitConference={phoneActions.splitCalls}
      {...{ dtmfHistory, isMuted, isOnHold, isInConference }}
    />
  )
}

function getName(call: PhoneCall): string {
  const { name, number } = getCallerIdentity(call, true)
  return name || formatPhoneNumber(number)
}
