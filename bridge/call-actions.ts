// Messages that request an action on a call. The main window handles them, because it owns the calls.
import { createOptionalTypeGuard, isNonEmptyString, isString } from './checks'
import { defineMessageToPage, defineMessageToShell } from './message'

/** Messages from the popup, which the shell forwards unchanged to the main window. */
export const popupCallActionMessages = {
  'popup-answer-call': defineMessageToShell<[callUuid?: string]>('popup', createOptionalTypeGuard(isString)),
  'popup-answer-call-with-hold': defineMessageToShell<[callUuid?: string]>(
    'popup',
    createOptionalTypeGuard(isString),
  ),
  'popup-answer-call-with-end': defineMessageToShell<[callUuid?: string]>(
    'popup',
    createOptionalTypeGuard(isString),
  ),
  'popup-answer-call-with-park': defineMessageToShell<[target?: string, callUuid?: string]>(
    'popup',
    createOptionalTypeGuard(isString),
    createOptionalTypeGuard(isString),
  ),
  'popup-reject-call': defineMessageToShell<[callUuid?: string]>('popup', createOptionalTypeGuard(isString)),
  'popup-park-call': defineMessageToShell<[target?: string, callUuid?: string]>(
    'popup',
    createOptionalTypeGuard(isString),
    createOptionalTypeGuard(isString),
  ),
  'popup-hold-call': defineMessageToShell<[callUuid?: string]>('popup', createOptionalTypeGuard(isString)),
  'popup-resume-call': defineMessageToShell<[callUuid?: string]>('popup', createOptionalTypeGuard(isString)),
  'popup-end-call': defineMessageToShell<[callUuid?: string]>('popup', createOptionalTypeGuard(isString)),
  'popup-switch-call': defineMessageToShell<[callUuid?: string]>('popup', createOptionalTypeGuard(isString)),
  'popup-dismiss-call': defineMessageToShell<[callUuid: string]>('popup', isNonEmptyString),
}

export const messagesToShell = popupCallActionMessages

export const messagesToPages = {
  ...popupCallActionMessages,
  'end-all-softphone-calls': defineMessageToPage(),
}
