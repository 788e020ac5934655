// Everything that can be done with calls. The list shows what came of it; whatever fails is told to the user here,
// so nobody needs to catch anything.
import { getDefaultStore } from 'jotai'
import { chooseAudioInput, chooseAudioOutput } from '../audio/audio-devices'
import { sipConnectionRefreshAtom } from '../sip/sip-state'
import {
  answerCall,
  answerCallWithEndCurrent,
  answerCallWithHoldCurrent,
  answerCallWithParkCurrent,
  rejectCall,
  rejectCallWithBusy,
} from './actions/answering'
import {
  dismissCall,
  endAllSoftphoneCalls,
  endCall,
  muteCall,
  sendDtmf,
  startCall,
  unparkCall,
} from './actions/calling'
import {
  endConferenceCall,
  hangUp,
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
  unparkCall,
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
  hangUp,
  toggleMuteConference,
  toggleHoldConference,
  /** The phone connects anew at once. */
  resetConnection: () => getDefaultStore().set(sipConnectionRefreshAtom, true),
  switchAudioOutput: chooseAudioOutput,
  switchAudioInput: chooseAudioInput,
}
