// Visibility, position and size of the popup.
import { isNumber, isObjectWith, isOneOf, isString } from './checks'
import { definePageMessage, definePageRequest, defineShellMessage } from './message'

export interface PopupSize {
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
  /** The settings as JSON: an object with `callPopEnabled` (default: true) and `leanPopup`. */
  'popup-settings': definePageMessage<[text: string]>('main', isString),
  'set-popup-position': definePageMessage<[anchor: WindowAnchor]>('main', isOneOf(...WINDOW_ANCHORS)),
  'show-popup-window': definePageMessage('any'),
  'hide-popup-window': definePageMessage('any'),
  'toggle-popup-window': definePageMessage('any'),
  'change-popup-dimensions': definePageMessage<[size: PopupSize]>('any', isSize),
  'save-popup-dimensions': definePageMessage<[size: PopupSize]>('popup', isSize),
}

export const pageRequests = {
  'get-popup-window-height': definePageRequest<number>('any'),
}

export const shellMessages = {
  /** Makes the main window send the message of the same name to the shell. */
  'popup-settings': defineShellMessage(),
  'change-popup-dimensions': defineShellMessage(),
  'set-popup-dimensions-in-localstorage': defineShellMessage<[size: PopupSize]>(isSize),
}

function isSize(value: unknown): value is PopupSize {
  const isLength = (length: unknown): length is number => isNumber(length) && length > 0
  return isObjectWith<PopupSize>({ width: isLength, height: isLength })(value)
}
