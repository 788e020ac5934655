// Actions on calls. The main window carries them out, because it owns the calls.
import { isNonEmptyString, isOptional, isString } from './checks'
import { pageMessage, shellMessage } from './message'

/** Sent by the popup. The shell forwards them unchanged to the main window. */
export const popupCallActions = {
  'popup-answer-call': pageMessage<[callUuid?: string]>('popup', isOptional(isString)),
  'popup-answer-call-with-hold': pageMessage<[callUuid?: string]>('popup', isOptional(isString)),
  'popup-answer-call-with-end': pageMessage<[callUuid?: string]>('popup', isOptional(isString)),
  'popup-answer-call-with-park': pageMessage<[target?: string, callUuid?: string]>(
    'popup',
    isOptional(isString),
    isOptional(isString),
  ),
  'popup-reject-call': pageMessage<[callUuid?: string]>('popup', isOptional(isString)),
  'popup-park-call': pageMessage<[target?: string, callUuid?: string]>(
    'popup',
    isOptional(isString),
    isOptional(isString),
  ),
  'popup-hold-call': pageMessage<[callUuid?: string]>('popup', isOptional(isString)),
  'popup-resume-call': pageMessage<[callUuid?: string]>('popup', isOptional(isString)),
  'popup-end-call': pageMessage<[callUuid?: string]>('popup', isOptional(isString)),
  'popup-switch-call': pageMessage<[callUuid?: string]>('popup', isOptional(isString)),
  'popup-dismiss-call': pageMessage<[callUuid: string]>('popup', isNonEmptyString),
}

export const pageMessages = popupCallActions

export const shellMessages = {
  ...popupCallActions,
  'end-all-softphone-calls': shellMessage(),
}
