// Actions on calls. The main window carries them out, because it owns the calls.
import { isFilledText, isMissingOr, isText } from './checks'
import { notice, shellNotice } from './message'

/** Sent by the popup. The shell forwards them unchanged to the main window. */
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
