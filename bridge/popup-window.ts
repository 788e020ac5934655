// Visibility, position and size of the popup.
import { isNumber, isOneOf, isRecord, isString } from './checks'
import { pageMessage, request, shellMessage } from './message'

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

export const pageMessages = {
  /** JSON with `callPopEnabled` (default: true) and `leanPopup`. */
  'popup-settings': pageMessage<[text: string]>('main', isString),
  'set-popup-position': pageMessage<[anchor: WindowAnchor]>('main', isOneOf(...WINDOW_ANCHORS)),
  'show-popup-window': pageMessage('any'),
  'hide-popup-window': pageMessage('any'),
  'toggle-popup-window': pageMessage('any'),
  'change-popup-dimensions': pageMessage<[size: WindowSize]>('any', isSize),
  'save-popup-dimensions': pageMessage<[size: WindowSize]>('popup', isSize),
}

export const pageRequests = {
  'get-popup-window-height': request<number>('any'),
}

export const shellMessages = {
  /** Requests the page message of the same name from the main window. */
  'popup-settings': shellMessage(),
  'change-popup-dimensions': shellMessage(),
  'set-popup-dimensions-in-localstorage': shellMessage<[size: WindowSize]>(isSize),
}

function isSize(value: unknown): value is WindowSize {
  const isLength = (length: unknown): length is number => isNumber(length) && length > 0
  return isRecord<WindowSize>({ width: isLength, height: isLength })(value)
}
