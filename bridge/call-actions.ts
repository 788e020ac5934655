// Actions on calls. The main window carries them out, because it owns the calls.
import { isNonEmptyString, isString, isUndefinedOr } from './checks'
import { definePageMessage, defineShellMessage } from './message'

/** Sent by the popup. The shell forwards them unchanged to the main window. */
export const popupCallActions = {
  'popup-answer-call': definePageMessage<[callUuid?: string]>('popup', isUndefinedOr(isString)),
  'popup-answer-call-with-hold': definePageMessage<[callUuid?: string]>('popup', isUndefinedOr(isString)),
  'popup-answer-call-with-end': definePageMessage<[callUuid?: string]>('popup', isUndefinedOr(isString)),
  'popup-answer-call-with-park': definePageMessage<[target?: string, callUuid?: string]>(
    'popup',
    isUndefinedOr(isString),
    isUndefinedOr(isString),
  ),
  'popup-reject-call': definePageMessage<[callUuid?: string]>('popup', isUndefinedOr(isString)),
  'popup-park-call': definePageMessage<[target?: string, callUuid?: string]>(
    'popup',
    isUndefinedOr(isString),
    isUndefinedOr(isString),
  ),
  'popup-hold-call': definePageMessage<[callUuid?: string]>('popup', isUndefinedOr(isString)),
  'popup-resume-call': definePageMessage<[callUuid?: string]>('popup', isUndefinedOr(isString)),
  'popup-end-call': definePageMessage<[callUuid?: string]>('popup', isUndefinedOr(isString)),
  'popup-switch-call': definePageMessage<[callUuid?: string]>('popup', isUndefinedOr(isString)),
  'popup-dismiss-call': definePageMessage<[callUuid: string]>('popup', isNonEmptyString),
}

export const pageMessages = popupCallActions

export const shellMessages = {
  ...popupCallActions,
  'end-all-softphone-calls': defineShellMessage(),
}
