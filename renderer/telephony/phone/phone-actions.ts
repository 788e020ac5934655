// All actions on calls. Their results appear in the call list. They show errors to the user themselves, so callers
// don't need to handle any.
import { getDefaultStore } from 'jotai'
import { selectAudioInput, selectAudioOutput } from '../audio/audio-devices'
import { sipConnectionRefreshAtom } from '../sip/sip-state'
import {
  answerCall,
  answerCallWithEndCurrent,
  answerCallWithHoldCurrent,
  answerCallWithParkCurrent,
  rejectCall,
  rejectCallWithBusy,
} from './actions/answering'
import { dismissCall, endAllSoftphoneCalls, endCall, muteCall, sendDtmf, startCall } from './actions/calling'
import {
  endCallOrItsConference,
  endConferenceCall,
  mergeCalls,
  splitCalls,
  toggleHoldConference,
  toggleMuteConference,
} from './actions/conference'
import { startDeskPhoneCall } from './actions/desk-phone'
import { holdCall, switchCall } from './actions/holding'
import { attendedTransferCall, parkCall, transferCall } from './actions/transfers'

export const phoneActions = {
  startCall,
  startDeskPhoneCall,
  answerCall,
  answerCallWithHoldCurrent,
  answerCallWithEndCurrent,
  answerCallWithParkCurrent,
  rejectCall,
  rejectCallWithBusy,
  endCall,
  endAllSoftphoneCalls,
  dismissCall,
  holdCall,
  switchCall,
  muteCall,
  sendDtmf,
  transferCall,
  parkCall,
  attendedTransferCall,
  mergeCalls,
  splitCalls,
  endConferenceCall,
  hangUp: endCallOrItsConference,
  toggleMuteConference,
  toggleHoldConference,
  /** Reconnects the phone immediately. */
  resetConnection: () => getDefaultStore().set(sipConnectionRefreshAtom, true),
  switchAudioOutput: selectAudioOutput,
  switchAudioInput: selectAudioInput,
}
