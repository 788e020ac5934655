// What is asked of the calls, which the main window has.
import { isFilledText, isMissingOr, isText } from './checks'
import { notice, shellNotice } from './message'

/** By the popup: the shell passes these on as they are. */
export const popupCallActions = {
  'popup-answer-call': notice<[callUuid?: string]>('popup', isMissingOr(isText)),
  'popup-answer-call-with-hold': notice<[callUuid?: string]>('popup', isMissingOr(isText)),
  'popup-answer-call-with-end': notice<[callUuid?: string]>('popup', isMissingOr(isText)),
  'popup-answer-call-with-park': notice<[target?: string, callUuid?: string]>(
    'popup',
    isMissingOr(isText),
    isMissingOr(isText),
  ),
  'popup-reject-call': notice<[callUuid?: string]>('popup', isMissingOr(isText)),
  'popup-park-call': notice<[target?: string, callUuid?: string]>(
    'popup',
    isMissingOr(isText),
    isMissingOr(isText),
  ),
  'popup-hold-call': notice<[callUuid?: string]>('popup', isMissingOr(isText)),
  'popup-resume-call': notice<[callUuid?: string]>('popup', isMissingOr(isText)),
  'popup-end-call': notice<[callUuid?: string]>('popup', isMissingOr(isText)),
  'popup-switch-call': notice<[callUuid?: string]>('popup', isMissingOr(isText)),
  'popup-dismiss-call': notice<[callUuid: string]>('popup', isFilledText),
}

export const pageNotices = popupCallActions

export const shellNotices = {
  ...popupCallActions,
  'end-all-softphone-calls': shellNotice(),
}
