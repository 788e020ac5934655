// Visibility, position and size of the popup.
import { isNumber, isOneOf, isRecord, isText } from './checks'
import { notice, request, shellNotice } from './message'

export interface WindowSize {
  width: number
  height: number
}

export const WINDOW_ANCHORS = [
  'topLeft',
  'topCenter',
  'topRight',
  'leftCenter',
  'center',
  'rightCenter',
  'bottomLeft',
  'bottomCenter',
  'bottomRight',
] as const
export type WindowAnchor = (typeof WINDOW_ANCHORS)[number]

export const pageNotices = {
  /** JSON with `callPopEnabled` (default: true) and `leanPopup`. */
  'popup-settings': notice<[text: string]>('main', isText),
  'set-popup-position': notice<[anchor: WindowAnchor]>('main', isOneOf(...WINDOW_ANCHORS)),
  'show-popup-window': notice('any'),
  'hide-popup-window': notice('any'),
  'toggle-popup-window': notice('any'),
  'change-popup-dimensions': notice<[size: WindowSize]>('any', isSize),
  'save-popup-dimensions': notice<[size: WindowSize]>('popup', isSize),
}

export const pageRequests = {
  'get-popup-window-height': request<number>('any'),
}

export const shellNotices = {
  /** Requests the page message of the same name from the main window. */
  'popup-settings': shellNotice(),
  'change-popup-dimensions': shellNotice(),
  'set-popup-dimensions-in-localstorage': shellNotice<[size: WindowSize]>(isSize),
}

function isSize(value: unknown): value is WindowSize {
  const isLength = (length: unknown): length is number => isNumber(length) && length > 0
  return isRecord<WindowSize>({ width: isLength, height: isLength })(value)
}
