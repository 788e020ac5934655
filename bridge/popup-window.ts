// Visibility, position and size of the popup.
import { createObjectTypeGuard, createOneOfTypeGuard, isFiniteNumber, isString } from './checks'
import { defineMessageToPage, defineMessageToShell, defineRequestToShell } from './message'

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

export const messagesToShell = {
  /** The settings as JSON: an object with `callPopEnabled` (default: true) and `leanPopup`. */
  'popup-settings': defineMessageToShell<[text: string]>('main', isString),
  'set-popup-position': defineMessageToShell<[anchor: WindowAnchor]>(
    'main',
    createOneOfTypeGuard(...WINDOW_ANCHORS),
  ),
  'show-popup-window': defineMessageToShell('any'),
  'hide-popup-window': defineMessageToShell('any'),
  'toggle-popup-window': defineMessageToShell('any'),
  'change-popup-dimensions': defineMessageToShell<[size: PopupSize]>('any', isSize),
  'save-popup-dimensions': defineMessageToShell<[size: PopupSize]>('popup', isSize),
}

export const requestsToShell = {
  'get-popup-window-height': defineRequestToShell<number>('any'),
}

/** Messages to the page of the main window, which stores the settings and the size of the popup. */
export const messagesToPages = {
  /** Makes the main window send the message of the same name to the shell. */
  'popup-settings': defineMessageToPage(),
  'change-popup-dimensions': defineMessageToPage(),
  'set-popup-dimensions-in-localstorage': defineMessageToPage<[size: PopupSize]>(isSize),
}

function isSize(value: unknown): value is PopupSize {
  const isLength = (length: unknown): length is number => isFiniteNumber(length) && length > 0
  return createObjectTypeGuard<PopupSize>({ width: isLength, height: isLength })(value)
}
