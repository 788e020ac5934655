/** The status of an active call, shared by all components and windows. */
export const CallStatus = {
  INITIAL: 'INITIAL',
  CONNECTING: 'CONNECTING',
  RINGING: 'RINGING',
  CONNECTED: 'CONNECTED',
  ENDING_CALL: 'ENDING_CALL',
  ENDED: 'ENDED',
} as const
export type CallStatus = (typeof CallStatus)[keyof typeof CallStatus]

export function isCallUnanswered(status: CallStatus): boolean {
  return status === CallStatus.INITIAL || status === CallStatus.CONNECTING || status === CallStatus.RINGING
}

export function isEndedCallStatus(status: CallStatus): boolean {
  return status === CallStatus.ENDED || status === CallStatus.ENDING_CALL
}
