// Messages that request an action on a call. The main window handles them, because it owns the calls.
import { isNonEmptyString, isString, isUndefinedOr } from './checks'
import { definePageMessage, defineShellMessage } from './message'

/** Messages from the popup, which the shell forwards unchanged to the main window. */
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
